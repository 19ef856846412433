import type { propsSchemas } from "app/model-specs/props";
import { logger } from "util/logging";

const log = logger("app/model-specs");

/** A misfit is only a warning. Release builds hold neither the check nor the schemas. */
export async function checkProps(name: keyof typeof propsSchemas, props: unknown): Promise<void> {
  if (import.meta.env.MODE !== "development") return;
  const { description, explain } = (await import("app/model-specs/props")).propsSchemas[name];
  const problem = explain(props);
  if (problem) log.warn(`Not valid as ${description}:`, problem);
}
