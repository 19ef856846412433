import type { propsSchemas } from "app/services/specs/props";
import { logger } from "lib/logging";

const log = logger("model/specs");

/** A misfit is only a warning. Release builds hold neither the check nor the schemas. */
export async function checkProps(name: keyof typeof propsSchemas, props: unknown): Promise<void> {
  if (import.meta.env.MODE !== "development") return;
  const { description, explain } = (await import("app/services/specs/props")).propsSchemas[name];
  const problem = explain(props);
  if (problem) log.warn(`Not valid as ${description}:`, problem);
}
