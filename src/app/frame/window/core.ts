import type { WindowState } from "app/frame/db";

export const systemAppearance = ({ systemDark }: WindowState) => (systemDark ? "dark" : "light");

/** Back to the system's, the window follows that again. */
export function withOtherAppearance(state: WindowState): WindowState {
  const system = systemAppearance(state);
  const other = system === "dark" ? "light" : "dark";
  return { ...state, appearance: (state.appearance ?? system) === system ? other : undefined };
}
