/*
 * Stores managed links and turns their rows into Link values. The access code lies sealed in the
 * database and the flags as 0 or 1; fromRow undoes both, so callers work with plain codes and
 * booleans. createLink fills in what the form leaves open, and updateLink writes a merged link
 * back, raising its generation when visits have to end. Deletion is a mark in the row, which
 * findLink ignores and linksOfDocument heeds.
 */
import { randomBytes, randomUUID } from "node:crypto";
import type { ManagedLinkForm } from "api/endpoints";
import type { ManagedLinkId, Time } from "api/ids";
import type { Backend } from "backend/context";
import type { DocumentRow } from "backend/documents/documents";
import { seal, unseal } from "backend/secrets";
import { getWorkspace } from "backend/workspaces/workspaces";
import type { DocumentId } from "model/types";

/** A named address of a presentation, for people without an account. */
export interface Link extends Required<ManagedLinkForm> {
  readonly linkId: ManagedLinkId;
  readonly documentId: DocumentId;
  /**
   * Unique, and not among the columns that updateLink writes, so an address that was sent out
   * stays the same when the link is renamed.
   */
  readonly slug: string;
  readonly disabled: boolean;
  /** Tokens of an earlier one are worth nothing. */
  readonly generation: number;
  readonly createdAt: Time;
  readonly deletedAt?: Time;
}

type Flag = "accessCodeEnabled" | "advancedTracking" | "consentCollection" | "disabled";
type Row = Omit<Link, Flag> & Record<Flag, number>;

function fromRow(backend: Backend, row: Row): Link {
  return {
    ...row,
    accessCode: unseal(backend, row.accessCode),
    accessCodeEnabled: row.accessCodeEnabled === 1,
    advancedTracking: row.advancedTracking === 1,
    consentCollection: row.consentCollection === 1,
    disabled: row.disabled === 1,
  };
}

/** Deleted ones too. */
export function findLink(backend: Backend, by: "linkId" | "slug", value: string): Link | undefined {
  // A column name can't be a bound parameter, so `by` goes into the SQL itself. Its type has to
  // stay a closed list of names.
  const row = backend.db.get<Row>(`SELECT * FROM managedLinks WHERE ${by} = ?`, value);
  return row && fromRow(backend, row);
}

/** Oldest first. */
export function linksOfDocument(backend: Backend, documentId: DocumentId): readonly Link[] {
  return backend.db
    .all<Row>("SELECT * FROM managedLinks WHERE documentId = ? AND deletedAt IS NULL ORDER BY rowid", documentId)
    .map((row) => fromRow(backend, row));
}

export const workspaceAsksConsent = (backend: Backend, { workspaceId }: DocumentRow): boolean =>
  getWorkspace(backend, workspaceId).consentCollection === 1;

/**
 * Without advanced tracking nobody is asked. With it, the link or the workspace can demand the
 * question, and the workspace is looked up each time: switching it on there reaches links made
 * earlier with consentCollection false.
 */
export function asksConsent(backend: Backend, link: Link, document: DocumentRow): boolean {
  return link.advancedTracking && (link.consentCollection || workspaceAsksConsent(backend, document));
}

export function createLink(backend: Backend, document: DocumentRow, form: ManagedLinkForm, createdAt: Time): Link {
  // Advanced tracking is on unless the form says otherwise, and consent starts from the
  // workspace's present setting. The slug's 10 random bytes make 20 hex digits.
  const link: Link = {
    linkId: randomUUID(),
    documentId: document.documentId,
    // Without a hyphen, which parts it from the name in the address.
    slug: randomBytes(10).toString("hex"),
    name: form.name,
    accessCode: form.accessCode,
    accessCodeEnabled: form.accessCodeEnabled,
    advancedTracking: form.advancedTracking ?? true,
    consentCollection: form.consentCollection ?? workspaceAsksConsent(backend, document),
    disabled: false,
    generation: 0,
    createdAt,
  };
  // Just the row gets the sealed code; the returned link carries the plain one, as links read
  // through fromRow do.
  backend.db.insert("managedLinks", { ...link, accessCode: seal(backend, link.accessCode) });
  return link;
}

/** Switching it off, and asking for another code than before, end the visits that are going on. */
export function updateLink(backend: Backend, before: Link, changes: Partial<Link>): void {
  const link = { ...before, ...changes };
  // True if the code is switched on, or goes from "k7" to "k8" while on. Switching it off, or
  // changing it while it is off, lets current visits go on.
  const asksAnew = link.accessCodeEnabled && (!before.accessCodeEnabled || link.accessCode !== before.accessCode);
  // Each save of a disabled link adds one to the generation: from 3, disabling gives 4 and
  // renaming it then gives 5. Enabling it again leaves 5, so tokens from 3 don't come back to
  // life.
  backend.db.run(
    `UPDATE managedLinks SET name = ?, accessCode = ?, accessCodeEnabled = ?, advancedTracking = ?,
       consentCollection = ?, disabled = ?, generation = ?, deletedAt = ? WHERE linkId = ?`,
    link.name,
    seal(backend, link.accessCode),
    link.accessCodeEnabled,
    link.advancedTracking,
    link.consentCollection,
    link.disabled,
    link.generation + Number(asksAnew || link.disabled),
    link.deletedAt,
    link.linkId,
  );
}
