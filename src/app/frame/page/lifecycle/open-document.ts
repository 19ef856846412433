/*
 * Takes a visit from a document address to a document manager that is ready for the page. The
 * steps build on each other: sign-in, legal consent, the access record, then the resources which
 * that record calls for, held for the visit. Whoever can't be signed in silently, or has no access
 * record, is sent towards the public player by way of the document's snapshot. Redirects travel as
 * thrown errors, so each catch here has to let them through.
 */
import { isAuthenticated } from "app/account/auth/manager";
import { presenceResources } from "app/collaboration/presence/manager";
import type { DocumentManager } from "app/documents/manager";
import { isRedirect, pageContext, redirect } from "app/frame/page/core";
import {
  type AccessRecord,
  comesByLink,
  type DocumentAddress,
  resolveDocumentAccess,
} from "app/frame/page/lifecycle/document-access";
import { defaultSlide } from "app/frame/page/lifecycle/document-state";
import { ensureLoggedIn } from "app/frame/page/lifecycle/gate";
import { ensureLegalConsent } from "app/frame/page/lifecycle/guards";
import { withProbeOwner } from "app/frame/page/lifecycle/spaces";
import { holdForPage, stopIfLate, type Visit } from "app/frame/page/lifecycle/visit";
import { classifyError, isTransient } from "app/services/api-client";
import { isEnabled as isDevFlagOn } from "app/services/dev-flags";
import { isEnabled, updateContext } from "app/services/feature-flags/fx";
import { AppError } from "lib/error";
import { logger } from "lib/logging";
import type { ResourceSpec } from "lib/resource-proxy";
import type { DocumentId, SlideId } from "model/types";
import { getState } from "store/state";

/**
 * After this the page opens without the slide that its address names.
 */
const SLIDE_WAIT_MS = 5000;
const FLAGS_LIMIT_MS = 5000;
const log = logger("app/frame/page/lifecycle/open-document");

export interface OpenedDocument extends DocumentAddress, AccessRecord {
  readonly manager: DocumentManager;
}

/** Opens the document for whoever is there, or leads them to its public page or to the sign-in. */
export async function openDocument(visit: Visit, address: DocumentAddress): Promise<OpenedDocument> {
  // Has to come first: the consent check reads the account in the session and may pull the
  // signed-in person's data.
  await ensureSignedIn(visit, address);
  await ensureLegalConsent(visit.route);
  return withProbeOwner(async (owner) => {
    const record = await resolveDocumentAccess(address, owner);
    // No record means no access as a signed-in person, but the document may still have a public
    // page.
    if (!record) return openPublicInstead(visit, address);
    // Who may not edit reads by snapshots, and that hangs on a flag which a page that has just loaded may still lack.
    if (record.privilege !== "edit" && !isEnabled("document-manager-switchover")) {
      // Awaited before the resources are opened, so that the flag has had its chance to arrive
      // when the document manager is asked for. Editors, and pages that have the flag already,
      // skip this wait.
      await updateContext(address.workspaceId, FLAGS_LIMIT_MS);
    }
    // The record is spread last, so its values win where both have the same field.
    const page = { ...address, ...record };
    return { ...page, manager: await openResources(visit, page) };
  });
}

/**
 * Three cases: a user in the store, a session that is authenticated but has no user in the store
 * yet, and neither. Only the last tries the public document, and asks for sign-in if that can't be
 * opened.
 */
async function ensureSignedIn(visit: Visit, address: DocumentAddress): Promise<void> {
  if (getState().session.user) return ensureLoggedIn();
  const authenticated = await isAuthenticated();
  log.debug("Document route. Authenticated?:", authenticated);
  if (authenticated) return ensureLoggedIn({ skipPreAuthRoute: true });
  try {
    // Never returns normally: success arrives in the catch as a redirect.
    await redirectToPublicDocument(visit, address);
  } catch (error) {
    if (isRedirect(error) || isTransient(error)) throw error;
    // Loading the snapshot took time, so the visit is checked again before anybody is led to the
    // sign-in.
    stopIfLate(visit);
    await ensureLoggedIn();
  }
}

/**
 * For somebody who is signed in already, so a failure doesn't lead to the sign-in. It becomes
 * "no-access" with the first error attached, from which the error page can still read the
 * backend's details.
 */
function openPublicInstead(visit: Visit, address: DocumentAddress): Promise<never> {
  return redirectToPublicDocument(visit, address).catch((error) => {
    if (isRedirect(error) || isTransient(error) || classifyError(error) === "invalid-session") throw error;
    throw new AppError("Could not open public document", { code: "no-access" }, error);
  });
}

async function redirectToPublicDocument(visit: Visit, { documentId, slideId }: DocumentAddress): Promise<never> {
  const id = ["document-snapshot", documentId] as const;
  const { snapshot } = (await holdForPage(visit, [{ id, opts: {} }])).get(id);
  log.debug("router.config/redirect-to-public-document+");
  const slide = snapshot.data.entities[slideId ?? ""];
  // A slide that is missing, hidden or not a slide at all is left out of the address, and the
  // player opens without one.
  return slide?.kind === "slide" && slide.visibility !== "hidden"
    ? redirect({ name: "public-player-slide", params: { documentId, slideId: slide.id } })
    : redirect({ name: "public-player", params: { documentId } });
}

/**
 * Chooses what to hold from how the person got access and what they may do; an undefined entry
 * stands for a resource that isn't needed. For example, somebody with "view" who comes by a link
 * gets neither the document's nor the private space's object manager, while the same link with
 * "edit" brings the document's.
 */
function documentResources(
  page: DocumentAddress & AccessRecord,
  localFirst: boolean,
): readonly (ResourceSpec | undefined)[] {
  const { documentId, workspaceId, editorId, access, privilege } = page;
  const opts = { editorId };
  const isByLink = comesByLink(access);
  const isMember = access !== "via-guest-workspace";
  return [
    { id: ["document-manager", documentId], opts: { editorId, localFirst } },
    isByLink && privilege === "view" ? undefined : { id: ["object-manager", "document", documentId], opts },
    access === "via-shared-folder" || access === "via-shared-space"
      ? { id: ["shared-keyspaces", workspaceId], opts }
      : undefined,
    isMember && (privilege !== "view" || !isByLink)
      ? { id: ["object-manager", "private-space", editorId], opts }
      : undefined,
    // Also for what was only shared with a member: a colleague may file it where all or some members find it.
    isMember ? { id: ["object-manager", "workspace", workspaceId], opts } : undefined,
  ];
}

async function openResources(visit: Visit, page: DocumentAddress & AccessRecord): Promise<DocumentManager> {
  const { documentId, slideId } = page;
  const isEditor = pageContext(visit.route) === "editor";
  // The editor always has a tab, though after a reload it gets it only once the document is open.
  const localFirst = isEditor || documentId in getState().tabs.documents;
  const hasPresence = isEditor || isEnabled("player-multipresenter");
  // Called up to twice with the same document resources; only the slide for presence differs.
  const hold = (slideId?: SlideId) =>
    holdForPage(visit, [
      ...documentResources(page, localFirst),
      ...(hasPresence ? presenceResources({ documentId, slideId }) : []),
    ]);

  const manager = (await hold(slideId)).get(["document-manager", documentId]);
  if (slideId && !isDevFlagOn("no-slide-wait")) await waitForSlide(manager, slideId);
  // Reached without a slide when the address names none or the wait ran out. Presence then moves
  // to the document's default slide, which is known only now that the manager is there.
  if (hasPresence && !hasSlide(manager, slideId)) await hold(firstSlide(manager, documentId));
  // The holds and the slide wait can take seconds, in which the person may have gone elsewhere.
  stopIfLate(visit);
  return manager;
}

function hasSlide(manager: DocumentManager, slideId: SlideId | undefined): boolean {
  return manager.document().entities[slideId ?? ""] !== undefined;
}

function firstSlide(manager: DocumentManager, documentId: DocumentId): SlideId | undefined {
  return defaultSlide(manager.document().entities, documentId);
}

/** A link may be faster than the slide that it names. */
function waitForSlide(manager: DocumentManager, slideId: SlideId): Promise<void> {
  // Checked first because the listener hears only of later updates; a slide that is already there
  // might otherwise cost the full wait.
  if (hasSlide(manager, slideId)) return Promise.resolve();
  return new Promise((resolve) => {
    const timer = setTimeout(finish, SLIDE_WAIT_MS);
    const stopListening = manager.listen("update", () => hasSlide(manager, slideId) && finish());
    // Both the timer and the listener end here, and each way cleans up the other. The promise
    // never tells which it was, so the caller looks for the slide again.
    function finish() {
      clearTimeout(timer);
      stopListening();
      resolve();
    }
  });
}
