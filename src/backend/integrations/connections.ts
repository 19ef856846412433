// The keys and tokens of outside services. They lie encrypted, and never leave the backend.
import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import type { IntegrationId } from "api/integrations";
import type { Backend } from "backend/context";
import { sign } from "backend/secrets";

const [NONCE, TAG] = [12, 16];

export interface Connection {
  /** A workspace, or for Slack a person. */
  readonly ownerId: string;
  readonly integration: IntegrationId;
}

/** One for each connection, so that a row can't be given to another owner. */
const keyOf = (backend: Backend, { ownerId, integration }: Connection) =>
  Buffer.from(sign(backend, "connection", ownerId, integration), "base64url");

export function connect(backend: Backend, connection: Connection, credential: string): void {
  const nonce = randomBytes(NONCE);
  const cipher = createCipheriv("aes-256-gcm", keyOf(backend, connection), nonce);
  const sealed = Buffer.concat([nonce, cipher.update(credential), cipher.final(), cipher.getAuthTag()]);
  backend.db.run("REPLACE INTO connections VALUES (?, ?, ?)", connection.ownerId, connection.integration, sealed);
}

export function disconnect({ db }: Backend, { ownerId, integration }: Connection): void {
  db.run("DELETE FROM connections WHERE ownerId = ? AND integration = ?", ownerId, integration);
}

/** Nothing, too, when it was sealed with keys that the backend has lost. */
export function credentialOf(backend: Backend, connection: Connection): string | undefined {
  const { ownerId, integration } = connection;
  const query = "SELECT sealed FROM connections WHERE ownerId = ? AND integration = ?";
  const sealed = backend.db.get<{ sealed: Buffer }>(query, ownerId, integration)?.sealed;
  if (!sealed) return undefined;
  try {
    const decipher = createDecipheriv("aes-256-gcm", keyOf(backend, connection), sealed.subarray(0, NONCE));
    decipher.setAuthTag(sealed.subarray(-TAG));
    return Buffer.concat([decipher.update(sealed.subarray(NONCE, -TAG)), decipher.final()]).toString();
  } catch {
    return undefined;
  }
}
