/*
 * Lets people list, create, change, revoke and reopen the share links of a document, leave a
 * document shared with them, and join by the token from a mail. The rights are checked here,
 * because the functions in changes that do the writing check none. Changing an existing link goes
 * through linkToChange, and handing out a privilege also goes through checkCanGive, so a new
 * endpoint has to call whichever of them applies before it writes. Leaving and joining depend
 * instead on the caller being the link's holder.
 */
import type { ShareLink } from "api/endpoints";
import type { ShareLinkId } from "api/ids";
import type { SharePrivilege } from "api/objects";
import type { Backend } from "backend/context";
import { actingEditor, type DocumentRow, getDocument, now } from "backend/documents/documents";
import { accessTo, may, openDocument } from "backend/documents/rights";
import { endpoint } from "backend/http/endpoint";
import { emailAddress, textual, uuid } from "backend/http/schemas";
import { displayName, getPerson, type Person, verifiedAddresses } from "backend/people/people";
import { forbidden, notFound, wrongAddress } from "backend/refusal";
import { revokeLink, type Sharing, shareDocument, updateLink } from "backend/share-links/changes";
import { findLink, isOpen, type LinkRow, linksOfDocument } from "backend/share-links/links";
import { mailedLink } from "backend/share-links/mailed";
import { asMember, findEditor, findMember } from "backend/workspaces/members";
import { addMember } from "backend/workspaces/membership";
import { workspaceRecord } from "backend/workspaces/records";
import type { UserId } from "model/types";
import { z } from "zod";

const maxInvitees = 100;
const privilege = textual(z.enum(["view", "comment", "edit", "member"]));
const linkParams = z.object({ editorId: uuid, shareLinkId: uuid });

function asShareLink(backend: Backend, link: LinkRow, viewer: UserId): ShareLink {
  // A link has a holder only once its address is verified. Until then the viewer gets the address
  // without a name, picture or colour.
  const holder = link.userId === undefined ? undefined : getPerson(backend, link.userId);
  return {
    shareLinkId: link.shareLinkId,
    createdBy: link.createdBy,
    shareeEmail: link.email,
    userName: holder && displayName(holder),
    userEmail: holder?.email,
    access: link.privilege,
    you: link.userId === viewer,
    picture: holder?.picture,
    color: holder?.color,
  };
}

function canChange(backend: Backend, document: DocumentRow, link: LinkRow, userId: UserId): boolean {
  const access = accessTo(backend, document, userId);
  // Access that comes from the document being public is not enough, not even for the person who
  // made the link.
  if (!access || access.isPublicOnly) return false;
  // Without the permission to modify links, somebody can still change those they made themselves.
  // The link stores an editor, so it is resolved to a person before the comparison.
  return access.permissions.has("link:modify") || findEditor(backend, link.createdBy)?.userId === userId;
}

/** Nobody gives more than they have: a link's maker may have lost rights since, and only members make members. */
function checkCanGive(backend: Backend, document: DocumentRow, given: SharePrivilege, userId: UserId): void {
  // "edit" and "member" both ask for document:write, and "member" asks for membership in the
  // workspace on top. An outsider who may write can thus give "edit" but not "member".
  const needed = given === "view" ? "document:read" : given === "comment" ? "document:comment" : "document:write";
  if (!may(backend, document, userId, needed)) throw forbidden("You can't give a right that you don't have.");
  if (given === "member" && !findMember(backend, document.workspaceId, userId)) {
    throw forbidden("Only members can invite people into the workspace.");
  }
}

function getLink(backend: Backend, shareLinkId: ShareLinkId): LinkRow {
  const link = findLink(backend, "shareLinkId", shareLinkId);
  if (!link) throw notFound("There is no such share link.");
  return link;
}

/**
 * Finds the link first, then its document, then checks the right, and returns both so that callers
 * needn't load them again. Revoked links are found too, which unrevoke relies on.
 */
function linkToChange(backend: Backend, shareLinkId: ShareLinkId, userId: UserId) {
  const link = getLink(backend, shareLinkId);
  const document = getDocument(backend, link.documentId);
  if (!canChange(backend, document, link, userId)) throw forbidden("You may not change this share link.");
  return { link, document };
}

/** Whoever makes a link one that lets into the workspace is its inviter from then on. */
function givePrivilege(
  backend: Backend,
  document: DocumentRow,
  link: LinkRow,
  privilege: SharePrivilege,
  person: Person,
): void {
  // For other privileges the maker stays, and with it that person's right to change the link
  // through canChange.
  const createdBy = privilege === "member" ? actingEditor(backend, document.workspaceId, person) : link.createdBy;
  updateLink(backend, link, { privilege, createdBy });
}

/** Nothing for an address that is refused. Sharing the same again changes nothing and sends nothing. */
function invite(backend: Backend, document: DocumentRow, sharing: Sharing, person: Person): LinkRow | undefined {
  // Looked up again at the end because shareDocument and updateLink write to the database without
  // returning the row, and the one read earlier would show the old privilege.
  const linkOfAddress = () =>
    linksOfDocument(backend, document.documentId).find(({ email }) => email === sharing.email);
  // Nobody can invite themselves, whichever of their verified addresses they enter.
  if (verifiedAddresses(backend, person.userId).includes(sharing.email)) return undefined;
  const existing = linkOfAddress();
  // A new address or a revoked link gets a fresh token and a notification. An open link with the
  // same privilege is returned as it stands. One with another privilege, say "view" when "edit" is
  // asked for, is changed without a new mail, and only if the person may change that link.
  if (!existing || !isOpen(existing)) shareDocument(backend, document, sharing, now(person));
  else if (existing.privilege === sharing.privilege) return existing;
  else if (canChange(backend, document, existing, person.userId))
    givePrivilege(backend, document, existing, sharing.privilege, person);
  else return undefined;
  return linkOfAddress();
}

const fetchLinks = endpoint({
  path: "/fetch-share-links",
  params: z.object({ documentId: uuid, editorId: uuid.optional(), userId: uuid.optional() }),
  handle(backend, { documentId }, { person: { userId } }) {
    const seesAll = openDocument(backend, documentId, userId).access.permissions.has("link:list");
    // Without link:list, a person sees just the open links that they hold themselves.
    const links = linksOfDocument(backend, documentId).filter(
      (link) => isOpen(link) && (seesAll || link.userId === userId),
    );
    return { shareLinks: links.map((link) => asShareLink(backend, link, userId)) };
  },
});

const createLinks = endpoint({
  path: "/create-share-link",
  params: z.object({
    editorId: uuid,
    documentId: uuid,
    slideId: uuid.optional(),
    privilege,
    invitees: z.array(z.object({ email: z.string() })).max(maxInvitees),
  }),
  handle(backend, { documentId, invitees, privilege, slideId }, { person }) {
    const { document } = openDocument(backend, documentId, person.userId, "link:create");
    // One check covers all invitees, since they get the same privilege. It comes before the loop
    // so that a refusal leaves nothing half shared.
    checkCanGive(backend, document, privilege, person.userId);
    // Keyed by link, so an address entered twice is listed once: the second round finds the open
    // link with the same privilege and returns it again.
    const created = new Map<ShareLinkId, ShareLink>();
    const failed = [];
    for (const invitee of invitees) {
      const email = emailAddress.safeParse(invitee.email).data;
      // An address that fails the schema is undefined here and is never invited. It lands in
      // failed just like one that invite refuses, and the other invitees go on.
      const link = email && invite(backend, document, { email, privilege, slideId }, person);
      if (link) created.set(link.shareLinkId, asShareLink(backend, link, person.userId));
      else failed.push(invitee);
    }
    return { created: [...created.values()], failed };
  },
});

const setPrivilege = endpoint({
  path: "/set-share-link-privilege",
  params: linkParams.extend({ privilege }),
  handle(backend, { shareLinkId, privilege }, { person }) {
    const { link, document } = linkToChange(backend, shareLinkId, person.userId);
    checkCanGive(backend, document, privilege, person.userId);
    // A revoked link stays revoked, since only the privilege and perhaps the maker are passed on.
    givePrivilege(backend, document, link, privilege, person);
  },
});

const revoke = endpoint({
  path: "/revoke-share-link",
  params: linkParams,
  // Needs only the right to change the link. Nothing is given, so checkCanGive has no part in it.
  handle: (backend, { shareLinkId }, { person }) =>
    revokeLink(backend, linkToChange(backend, shareLinkId, person.userId).link),
});

const unrevoke = endpoint({
  path: "/unrevoke-share-link",
  params: linkParams,
  handle(backend, { shareLinkId }, { person }) {
    const { link, document } = linkToChange(backend, shareLinkId, person.userId);
    // Opening a link again amounts to sharing anew, so it takes the right to create links as well
    // as the one to change this link. The privilege stored in the link is then checked as if it
    // were being given now.
    if (!may(backend, document, person.userId, "link:create")) throw forbidden("You may not share this presentation.");
    checkCanGive(backend, document, link.privilege, person.userId);
    // The token, sentAt and joinedAt stay as they were. The mailed token works again if its 14
    // days aren't over, but a member link already used to join doesn't admit its holder a second
    // time.
    updateLink(backend, link, { revokedAt: undefined });
  },
});

const leave = endpoint({
  path: "/leave-presentation",
  params: linkParams,
  handle(backend, { shareLinkId }, { person: { userId } }) {
    const { documentId, userId: holder } = getLink(backend, shareLinkId);
    if (holder !== userId) throw forbidden("This share link is for somebody else.");
    // All of the person's links to the document are closed, not just the one named, because
    // another one made out to a second address would keep the document shared with them.
    for (const link of linksOfDocument(backend, documentId)) if (link.userId === userId) revokeLink(backend, link);
  },
});

const joinByToken = endpoint({
  path: "/join-by-share-token",
  params: z.object({ shareToken: z.string() }),
  handle(backend, { shareToken }, { person: { userId } }) {
    const mailed = mailedLink(backend, shareToken);
    if (!mailed) throw notFound("This link was revoked or has expired.");
    const { link, document } = mailed;
    // Holding the token isn't enough: the signed-in person must have verified the address it was
    // sent to. The refusal carries that address along.
    if (link.userId !== userId) throw wrongAddress("This link is for another address.", { email: link.email });
    const { documentId, workspaceId } = document;
    // Undefined if the link's maker is no longer a member. The holder still gets the document, but
    // doesn't join the workspace.
    const inviter = asMember(findEditor(backend, link.createdBy))?.editorId;
    // It lets in once, not again after the membership has ended, and only while its maker may invite.
    if (link.privilege === "member" && link.joinedAt === undefined && inviter) {
      addMember(backend, { workspaceId, userId, inviter, source: "invitation" });
      // Marks the link as used, which is what the condition above looks at when the same token
      // comes in again.
      updateLink(backend, link, { joinedAt: Date.now() });
    }
    // Looked up after the joining, so that somebody who has just become a member gets the
    // workspace's record in the same answer. Anyone who isn't a member gets none.
    const member = findMember(backend, workspaceId, userId);
    return { documentId, workspaceId, workspace: member && workspaceRecord(backend, member) };
  },
});

export const shareLinkEndpoints = [fetchLinks, createLinks, setPrivilege, revoke, unrevoke, leave, joinByToken];
