import { createCipheriv, createDecipheriv, createHash, createHmac, randomBytes, timingSafeEqual } from "node:crypto";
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

const sealingKey = (backend: Backend) => Buffer.from(sign(backend, "sealing"), "base64url");

/** For a secret that its owner must be able to read again: the database alone doesn't tell it. */
export function seal(backend: Backend, secret: string): string {
  const nonce = randomBytes(12);
  const cipher = createCipheriv("aes-256-gcm", sealingKey(backend), nonce);
  const body = Buffer.concat([cipher.update(secret), cipher.final()]);
  return Buffer.concat([nonce, cipher.getAuthTag(), body]).toString("base64url");
}

export function unseal(backend: Backend, sealed: string): string {
  const bytes = Buffer.from(sealed, "base64url");
  const cipher = createDecipheriv("aes-256-gcm", sealingKey(backend), bytes.subarray(0, 12));
  cipher.setAuthTag(bytes.subarray(12, 28));
  return Buffer.concat([cipher.update(bytes.subarray(28)), cipher.final()]).toString();
}
