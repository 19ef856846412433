/*
 * Defines the HTTP endpoints that list, create, delete and configure workspaces. Each handler gets
 * the backend, the parsed parameters and, where it needs them, the editor and person of the
 * request. The simple settings go through changeSetting, which demands a manager, writes one
 * column and tells that the workspace changed; the discoverable domain lives in a table of its own
 * and repeats those steps itself. The functions in membership check no right, so deleting is
 * checked here before it is handed on.
 */
import { hasRight, isPublicEmailDomain } from "api/rules/workspace";
import type { Backend } from "backend/context";
import type { SqlValue } from "backend/database/connection";
import { isStoredFileUrl } from "backend/files/addresses";
import { tell } from "backend/happenings";
import { endpoint } from "backend/http/endpoint";
import { textual, uuid } from "backend/http/schemas";
import { forbidden, malformed } from "backend/refusal";
import { type Editor, membershipsOf, requireManager, requireMember } from "backend/workspaces/members";
import { createWorkspace, deleteWorkspace } from "backend/workspaces/membership";
import { workspaceRecord } from "backend/workspaces/records";
import { discoverableDomains, findWorkspace, type WorkspaceRow } from "backend/workspaces/workspaces";
import { domain } from "lib/text/email";
import { z } from "zod";

/**
 * Trimming comes before the length checks: "  Acme " is stored as "Acme", and a name of nothing
 * but spaces is refused.
 */
const workspaceName = z.string().trim().min(1).max(255);

const fetchWorkspaces = endpoint({
  path: "/fetch-workspaces",
  params: z.object({ userId: uuid }),
  handle: (backend, { userId }) => membershipsOf(backend, userId).map((member) => workspaceRecord(backend, member)),
});

const create = endpoint({
  path: "/create-workspace",
  params: z.object({
    name: workspaceName,
    userId: uuid,
    primaryUse: textual(z.enum(["work", "personal", "education", "other"])).optional(),
  }),
  // createWorkspace gives back the owner's membership, so the answer is the new workspace as its
  // owner sees it, with one member.
  handle: (backend, { name, userId, primaryUse }) =>
    workspaceRecord(backend, createWorkspace(backend, { name, primaryUse }, { userId })),
});

const remove = endpoint({
  path: "/delete-workspace",
  params: z.object({ editorId: uuid }),
  handle(backend, _, { editor }) {
    // Deleting a workspace that is already gone ends quietly, so a repeated request is no error.
    // This has to come before requireMember, because deletion has made everybody leave. Without a
    // workspaceId the decision is left to requireMember.
    if (editor.workspaceId !== undefined && !findWorkspace(backend, editor.workspaceId)) return;
    const member = requireMember(editor);
    if (!hasRight(member.role, "delete-workspace")) throw forbidden("Only the owner can delete a workspace.");
    deleteWorkspace(backend, member.workspaceId);
  },
});

/**
 * A column name can't be bound as an SQL parameter, so it is put into the statement itself. It
 * must therefore be a literal from the code, as in the endpoints below, and never come from a
 * request; the value is bound.
 */
function changeSetting(backend: Backend, editor: Editor, column: keyof WorkspaceRow, value: SqlValue): void {
  const { workspaceId } = requireManager(editor);
  backend.db.run(`UPDATE workspaces SET ${column} = ? WHERE workspaceId = ?`, value, workspaceId);
  tell(backend, "workspace-changed", { workspaceId });
}

const setName = endpoint({
  path: "/set-workspace-name",
  params: z.object({ editorId: uuid, name: workspaceName }),
  handle: (backend, { name }, { editor }) => changeSetting(backend, editor, "name", name),
});

const setPicture = endpoint({
  path: "/set-workspace-picture",
  params: z.object({ editorId: uuid, url: z.string().max(2000) }),
  handle(backend, { url }, { editor }) {
    // Checked before changeSetting, so a url that is no stored file is refused whoever sends it,
    // and nothing is written.
    if (!isStoredFileUrl(backend, url)) throw malformed("A logo has to be uploaded first.");
    changeSetting(backend, editor, "picture", url);
  },
});

const setCompanySize = endpoint({
  path: "/set-workspace-company-size",
  params: z.object({
    editorId: uuid,
    companySize: textual(z.enum(["1", "2-10", "11-50", "51-200", "201-1000", "1000+", "skipped"])),
  }),
  handle: (backend, { companySize }, { editor }) => changeSetting(backend, editor, "companySize", companySize),
});

const setConsentCollection = endpoint({
  path: "/set-workspace-presentation-analytics-consent-collection",
  params: z.object({ editorId: uuid, enabled: z.boolean() }),
  // workspaceRecord takes the setting as on only when the column equals 1, so true has to arrive
  // in the table as 1.
  handle: (backend, { enabled }, { editor }) => changeSetting(backend, editor, "consentCollection", enabled),
});

const setDiscoverableDomain = endpoint({
  path: "/set-workspace-discoverable-domain",
  params: z.object({ editorId: uuid, discoverableDomain: z.boolean() }),
  handle(backend, { discoverableDomain }, { editor, person }) {
    const { workspaceId } = requireManager(editor);
    const own = domain(person.email);
    if (discoverableDomain) {
      if (isPublicEmailDomain(own)) throw malformed(`Anybody can have an address at ${own}.`);
      // OR IGNORE keeps a repeated request from failing on a row that exists already.
      backend.db.run("INSERT OR IGNORE INTO discoverableDomains (domain, workspaceId) VALUES (?, ?)", own, workspaceId);
    } else {
      // All of them: a domain whose admin has left could else never be closed again.
      backend.db.run("DELETE FROM discoverableDomains WHERE workspaceId = ?", workspaceId);
    }
    tell(backend, "workspace-changed", { workspaceId });
    // Read back after the change, so the answer also holds domains that other managers have
    // opened.
    return { discoverableDomains: discoverableDomains(backend, workspaceId) };
  },
});

const createSsoSetupLink = endpoint({
  path: "/create-sso-setup-link",
  params: z.object({ editorId: uuid }),
  handle(backend, _, { editor }) {
    // Called for its check alone; the workspace itself isn't needed for the answer.
    requireManager(editor);
    return { url: `${backend.addresses.app}/help/single-sign-on` };
  },
});

export const workspaceEndpoints = [
  fetchWorkspaces,
  create,
  remove,
  setName,
  setPicture,
  setCompanySize,
  setConsentCollection,
  setDiscoverableDomain,
  createSsoSetupLink,
];
