import { AppError } from "lib/error";
import * as z from "zod/mini";
import english from "zod/v4/locales/en.js";

/** Checks what comes from outside, and can be listed. A good value is handed on as it is, unknown keys included. */
export interface Schema<Value = unknown> {
  /** Throws an AppError that says what is wrong. */
  parse(value: unknown): Value;
  matches(value: unknown): value is Value;
  /** What is wrong; nothing for a good value. */
  explain(value: unknown): string | undefined;
  readonly description?: string;
  /** Of an object. */
  readonly keys?: Readonly<Record<string, SchemaKey>>;
}

export interface SchemaKey {
  readonly schema: Schema;
  readonly required: boolean;
  /** What `z.describe` says of it. */
  readonly doc?: string;
}

const MAX_COMPLAINTS = 5;
const inEnglish = { error: english().localeError };

export function schema<Value>(type: z.core.$ZodType<Value>, description?: string): Schema<Value> {
  function explain(value: unknown): string | undefined {
    const issues = z.safeParse(type, value, inEnglish).error?.issues;
    return issues?.slice(0, MAX_COMPLAINTS).map(describeIssue).join("; ");
  }
  return {
    description,
    explain,
    matches: (value): value is Value => z.safeParse(type, value).success,
    parse(value) {
      const complaint = explain(value);
      if (complaint === undefined) return value as Value;
      throw new AppError(`Not a valid ${description ?? "value"}: ${complaint}`, {
        reason: "invalid",
        explain: complaint,
      });
    },
    get keys() {
      return keysOf(type);
    },
  };
}

function describeIssue({ path, message }: z.core.$ZodIssue): string {
  return path.length > 0 ? `${path.map(String).join(".")}: ${message}` : message;
}

function keysOf(type: z.core.$ZodType): Schema["keys"] {
  if (type instanceof z.core.$ZodOptional) return keysOf(type._zod.def.innerType);
  if (!(type instanceof z.core.$ZodObject)) return undefined;
  const keys = Object.entries(type._zod.def.shape).map(([key, member]) => {
    const optional = member instanceof z.core.$ZodOptional;
    const inner = optional ? member._zod.def.innerType : member;
    const doc = z.globalRegistry.get(inner)?.description;
    return [key, { schema: schema(inner, typeName(inner)), required: !optional, doc }] as const;
  });
  return Object.fromEntries(keys);
}

function typeName(type: z.core.$ZodType): string {
  if (type instanceof z.core.$ZodArray) return `array of ${typeName(type._zod.def.element)}`;
  if (type instanceof z.core.$ZodUnion) return [...new Set(type._zod.def.options.map(typeName))].join(" | ");
  const { values, def } = type._zod;
  return values ? [...values].map((value) => JSON.stringify(value)).join(" | ") : def.type;
}

/** The keys of an object's shape, each of which may be missing. */
export function optional<Shape extends z.core.$ZodShape>(shape: Shape) {
  return z.partial(z.object(shape)).shape;
}

/** In lower case, as ids are everywhere; version and variant are not looked at. */
export const uuid = z.string().check(z.regex(/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/, "Not a UUID"));

/** Text whose members are listed elsewhere, or that readers pass through a gate of their own. */
export function textOf<Text extends string>() {
  return z.custom<Text>((value) => typeof value === "string", "Invalid input: expected string");
}
