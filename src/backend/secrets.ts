import { createHash, createHmac, randomBytes, timingSafeEqual } from "node:crypto";
import type { Backend } from "backend/context";

/** Unguessable, and safe in a path or query. */
export function randomToken(): string {
  return randomBytes(32).toString("base64url");
}

/** What the database keeps in a token's place. */
export function hashToken(token: string): string {
  return createHash("sha256").update(token).digest("base64url");
}

export function isSameSecret(a: string, b: string): boolean {
  return timingSafeEqual(Buffer.from(hashToken(a)), Buffer.from(hashToken(b)));
}

/** A signature made for one purpose is worth nothing for another. */
export function sign(backend: Backend, purpose: string, ...parts: readonly (string | number)[]): string {
  return createHmac("sha256", backend.keys.secret)
    .update(JSON.stringify([purpose, ...parts.map(String)]))
    .digest("base64url");
}
