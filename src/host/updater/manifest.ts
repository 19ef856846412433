/*
 * Parses a release manifest's YAML and gives its data only when version and files have the
 * expected form.
 */
import { isVersion } from "lib/version";
import { parse } from "yaml";
import * as z from "zod/mini";

const file = z.object({ url: z.string(), sha512: z.string(), size: z.number() });
/**
 * The version later names a folder, so a path such as "../../9.0.0" has to fail here.
 */
const schema = z.object({ version: z.string().check(z.refine(isVersion)), files: z.array(file) });

/** Nothing for any other text. */
export const readManifest = (text: string) => schema.safeParse(parse(text)).data;
