/*
 * Turns the text that a service sends back into a checked state, or into undefined. `decode`
 * absorbs bad base64 and bad JSON, and the reader then builds a new object from the fields it has
 * checked.
 */
import type { AuthorizationState } from "api/integrations";
import { isPlainObject } from "lib/equal";
import { isUuid } from "lib/id";

const SOURCES: readonly AuthorizationState["source"][] = [
  "chartmogul",
  "google-analytics-integration",
  "slack",
  "google-sheets",
  "google-analytics",
];

/** The text is base64 of JSON, and anybody's to write: nothing for anything else than such a state. */
export function readAuthorizationState(text: string): AuthorizationState | undefined {
  const value = decode(text);
  if (!isPlainObject(value)) return undefined;
  const source = SOURCES.find((known) => known === value.source);
  const workspaceId = idOf(value.workspaceId);
  // The document and the slide are missing from this test: a bad id there becomes undefined and
  // doesn't fail the state.
  if (!source || !workspaceId || typeof value.secret !== "string") return undefined;
  return {
    source,
    workspaceId,
    documentId: idOf(value.documentId),
    slideId: idOf(value.slideId),
    secret: value.secret,
  };
}

function idOf(value: unknown): string | undefined {
  return isUuid(value) ? String(value) : undefined;
}

function decode(text: string): unknown {
  try {
    return JSON.parse(atob(text));
  } catch {
    return undefined;
  }
}
