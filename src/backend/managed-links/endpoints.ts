/*
 * Lets whoever holds the "link:modify" right on a document list, create, change, switch and delete
 * its managed links. A request that names a link goes through ownLink, which finds the link's
 * document and checks the right there; updating and switching share `change` on top of that. Links
 * are answered by way of asManagedLink, which adds the number of views. Deletion only marks the
 * row, so each path has to decide how it treats a marked link.
 */
import type { ManagedLink } from "api/endpoints";
import type { ManagedLinkId } from "api/ids";
import { MAX_LINK_TEXT } from "api/rules/sharing";
import type { Backend } from "backend/context";
import { openDocument } from "backend/documents/rights";
import { endpoint } from "backend/http/endpoint";
import { uuid } from "backend/http/schemas";
import { createLink, findLink, type Link, linksOfDocument, updateLink } from "backend/managed-links/links";
import { malformed, notFound } from "backend/refusal";
import { countViewings } from "backend/visits/lists";
import { over } from "lib/collections";
import type { UserId } from "model/types";
import { z } from "zod";

const linkParams = z.object({ linkId: uuid, editorId: uuid });
const documentParams = z.object({ documentId: uuid, editorId: uuid });
/**
 * An empty access code passes here, because whether it will do depends on the flag beside it, and
 * an update may bring only one of the two. checkCode judges them together.
 */
const form = z.object({
  name: z.string().trim().min(1).max(MAX_LINK_TEXT),
  accessCodeEnabled: z.boolean(),
  accessCode: z.string().trim().max(MAX_LINK_TEXT),
  advancedTracking: z.boolean().optional(),
  consentCollection: z.boolean().optional(),
});

/**
 * The access code stays in the answer in plain text, so call this only after the "link:modify"
 * check, as both callers here do. Views are counted under the link's id as their channel.
 */
export function asManagedLink(backend: Backend, link: Link): ManagedLink {
  const { documentId, generation: _generation, deletedAt: _deletedAt, ...shown } = link;
  return { ...shown, views: countViewings(backend, { documentId, channel: link.linkId }) };
}

function checkCode({ accessCodeEnabled, accessCode }: Pick<Link, "accessCodeEnabled" | "accessCode">): void {
  if (accessCodeEnabled && accessCode === "") throw malformed("A link that asks for a code needs one.");
}

const noSuchLink = () => notFound("There is no such link.");

/** A deleted one too. */
function ownLink(backend: Backend, linkId: ManagedLinkId, userId: UserId): Link {
  const link = findLink(backend, "linkId", linkId);
  if (!link) throw noSuchLink();
  // The right hangs on the document, so the link has to be looked up first; an unknown id is
  // refused before any right is checked.
  openDocument(backend, link.documentId, userId, "link:modify");
  return link;
}

function change(backend: Backend, linkId: ManagedLinkId, userId: UserId, changes: Partial<Link>): void {
  const link = ownLink(backend, linkId, userId);
  // ownLink returns deleted links too, which removal needs. For a change they count as missing.
  if (link.deletedAt !== undefined) throw noSuchLink();
  const changed = over(link, changes);
  // Checks the merged link, not the changes alone. Switching the code on is refused while the
  // stored code is empty, but goes through if the same request brings "k7".
  checkCode(changed);
  updateLink(backend, link, changed);
}

const fetchLinks = endpoint({
  path: "/fetch-managed-links",
  params: documentParams,
  handle(backend, { documentId }, { person }) {
    openDocument(backend, documentId, person.userId, "link:modify");
    return linksOfDocument(backend, documentId).map((link) => asManagedLink(backend, link));
  },
});

const create = endpoint({
  path: "/create-managed-link",
  params: documentParams.extend(form.shape),
  handle(backend, params, { person }) {
    const { document } = openDocument(backend, params.documentId, person.userId, "link:modify");
    checkCode(params);
    return asManagedLink(backend, createLink(backend, document, params, Date.now()));
  },
});

const update = endpoint({
  path: "/update-managed-link",
  params: linkParams.extend(form.partial().shape),
  // Taking the two ids off leaves just form fields as changes. z.object drops unknown keys, so a
  // request can't set the slug or the generation this way.
  handle: (backend, { linkId, editorId: _editorId, ...changes }, { person }) =>
    change(backend, linkId, person.userId, changes),
});

const switching = (path: "/enable-managed-link" | "/disable-managed-link", disabled: boolean) =>
  endpoint({
    path,
    params: linkParams,
    handle: (backend, { linkId }, { person }) => change(backend, linkId, person.userId, { disabled }),
  });

const remove = endpoint({
  path: "/delete-managed-link",
  params: linkParams,
  handle(backend, { linkId }, { person }) {
    const link = ownLink(backend, linkId, person.userId);
    // Goes past `change`, whose checkCode would refuse to empty the code of a link that asks for
    // one. A second deletion keeps the time of the first.
    updateLink(backend, link, { deletedAt: link.deletedAt ?? Date.now(), accessCode: "" });
  },
});

export const managedLinkEndpoints = [
  fetchLinks,
  create,
  update,
  switching("/enable-managed-link", false),
  switching("/disable-managed-link", true),
  remove,
];
