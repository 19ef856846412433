/*
 * Looks a domain up in a settings file whose entries are lowercased on reading, so `domain` has to
 * arrive in lower case.
 */
import type { Backend } from "backend/context";
import { readSettings } from "backend/settings";
import { z } from "zod";

export function requiresSingleSignOn(backend: Backend, domain: string): boolean {
  return readSettings(backend, "sso-domains.json", z.array(z.string().toLowerCase())).includes(domain);
}
