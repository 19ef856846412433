import { entry } from "lib/config";

/** The keyboard in front of the person has a Command key. */
export function isMac(): boolean {
  return entry("runtime-platform") === "mac";
}
