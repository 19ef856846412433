import type { AccessErrorBody, DocumentMeta, DocumentPermission } from "api/endpoints";
import type { DocumentShare } from "api/objects";
import { hasRight } from "api/rules/workspace";
import type { Backend } from "backend/context";
import { type DocumentRow, direntOf, findDocument, getDocument, makerOf, spaceOf } from "backend/documents/documents";
import { placeAccess } from "backend/folders/shares";
import { displayName, getPerson } from "backend/people/people";
import { forbidden, notFound, type Refusal } from "backend/refusal";
import { bestLink, documentPrivilege } from "backend/share-links/links";
import { findEditor, findMember } from "backend/workspaces/members";
import { getWorkspace } from "backend/workspaces/workspaces";
import type { DocumentId, UserId } from "model/types";

export interface Access {
  readonly permissions: ReadonlySet<DocumentPermission>;
  /** Of somebody with whom the document or its folder is shared. */
  readonly privilege?: DocumentShare["privilege"];
  /** The public link is all that lets them in: they see what anybody sees. */
  readonly isPublicOnly?: boolean;
}

const view = ["document:read"] as const;
const comment = [...view, "document:comment"] as const;
const edit = [...comment, "document:transaction-read", "document:write", "link:list", "link:create"] as const;
const byLink = { view, comment, edit };
const byPlace = {
  view,
  edit: [...edit, "document:delete"],
  all: [...edit, "document:delete", "document:publish", "link:modify", "analytics:read"],
} as const;
const othersTemplate = [...comment, "document:transaction-read", "link:list"] as const;

/** Of somebody who comes by the public link or a managed one. */
export const visitorAccess: Access = { permissions: new Set(view), isPublicOnly: true };

/** Members manage their own templates, owner and admins all. */
export function canManageTemplate(backend: Backend, document: DocumentRow, userId: UserId): boolean {
  const member = findMember(backend, document.workspaceId, userId);
  return hasRight(member?.role, "manage-templates", member?.editorId === document.createdBy);
}

/** What follows from where the document lies. */
function accessByPlace(backend: Backend, document: DocumentRow, userId: UserId): Access | undefined {
  const { parent, documentType } = direntOf(backend, document);
  const place = placeAccess(backend, userId, spaceOf(document), parent);
  if (!place) return undefined;
  const isWorkspaceTemplate = documentType === "template" && document.scope === "workspace";
  if (isWorkspaceTemplate && !canManageTemplate(backend, document, userId))
    return { permissions: new Set(othersTemplate) };
  return { permissions: new Set(byPlace[place]), privilege: place === "all" ? undefined : place };
}

function accessByLink(backend: Backend, document: DocumentRow, userId: UserId): Access | undefined {
  const link = bestLink(backend, document.documentId, userId);
  const privilege = link && documentPrivilege(link);
  return privilege && { permissions: new Set(byLink[privilege]), privilege };
}

/** Of all the ways in which somebody reaches a document the best one counts. Without a person: the public link's. */
export function accessTo(backend: Backend, document: DocumentRow, userId: UserId | undefined): Access | undefined {
  if (document.deletedAt !== undefined) return undefined;
  const place = userId === undefined ? undefined : accessByPlace(backend, document, userId);
  if (place?.permissions.has("document:write")) return place;
  const link = userId === undefined ? undefined : accessByLink(backend, document, userId);
  const best = link && link.permissions.size > (place?.permissions.size ?? 0) ? link : place;
  if (best || document.publishedAt === undefined) return best;
  return visitorAccess;
}

export function may(backend: Backend, document: DocumentRow, userId: UserId, permission: DocumentPermission): boolean {
  return accessTo(backend, document, userId)?.permissions.has(permission) ?? false;
}

/** More than the public link lets them in, so they may know who else is there and what is said. */
export function isInsider(backend: Backend, document: DocumentRow, userId: UserId): boolean {
  const access = accessTo(backend, document, userId);
  return access !== undefined && !access.isPublicOnly;
}

/** The document with what the person may do there, or the refusal: 404 for an unknown one, else 403. */
export function openDocument(
  backend: Backend,
  documentId: DocumentId,
  userId: UserId,
  needed: DocumentPermission = "document:read",
): { readonly document: DocumentRow; readonly access: Access } {
  const document = findDocument(backend, documentId);
  if (!document) throw notFound("There is no such presentation.");
  const access = accessTo(backend, document, userId);
  if (!access) throw noAccess(backend, document, userId);
  if (!access.permissions.has(needed)) throw forbidden(`You lack the right "${needed}" for this presentation.`);
  return { document, access };
}

/** Where it went is no business of those who can't open it there. */
function whereabouts(
  backend: Backend,
  { movedTo }: DocumentRow,
  userId: UserId,
): Pick<AccessErrorBody, "reason" | "movedTo"> {
  if (movedTo === undefined) return { reason: "deleted" };
  const document = getDocument(backend, movedTo);
  if (document.deletedAt !== undefined) return whereabouts(backend, document, userId);
  const { workspaceId, documentId } = document;
  return { reason: "moved", movedTo: isInsider(backend, document, userId) ? { workspaceId, documentId } : undefined };
}

/** Only people of the same workspace are told whom to ask. */
function noAccess(backend: Backend, document: DocumentRow, userId: UserId): Refusal {
  const message = "You have no access to this presentation, or it was moved or deleted.";
  const body: AccessErrorBody = { code: "no-access" };
  if (document.deletedAt !== undefined)
    return forbidden(message, { ...body, ...whereabouts(backend, document, userId) });
  const isColleague = findMember(backend, document.workspaceId, userId) !== undefined;
  const owner = findEditor(backend, document.scope === "private-space" ? document.spaceId : document.createdBy);
  if (!isColleague || !owner) return forbidden(message, body);
  const person = getPerson(backend, owner.userId);
  const { name: workspaceName, picture: workspacePicture } = getWorkspace(backend, document.workspaceId);
  return forbidden(message, {
    ...body,
    ownerName: displayName(person),
    email: person.email,
    workspaceName,
    workspacePicture,
  });
}

export function metaOf(backend: Backend, document: DocumentRow, access: Access): DocumentMeta {
  const meta: DocumentMeta = {
    permissions: access.permissions,
    title: direntOf(backend, document).name,
    public: document.publishedAt !== undefined,
    unsafe: document.unsafeAt === undefined ? undefined : true,
    showLogo: getWorkspace(backend, document.workspaceId).plan === "free",
  };
  if (access.isPublicOnly) return meta;
  const maker = makerOf(backend, document);
  return {
    ...meta,
    workspaceId: document.workspaceId,
    privilege: access.privilege,
    createdBy:
      maker === undefined ? undefined : { editorId: document.createdBy, name: displayName(getPerson(backend, maker)) },
  };
}
