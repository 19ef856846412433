/*
 * Defines the pages that show one document: editor, player, reader and the public view. The first
 * three share `documentPage`: `activate` turns the route into an address and opens the document,
 * and once the page is active its set-up puts the opened document into the store through `show`.
 * The editor adds checks before and after opening that can lead to the reader or the player
 * instead. The public page goes its own way: it holds a snapshot, sets the state within `activate`
 * and turns refusals into an error page or a return to the link.
 */
import { managedLinkUrl, playerRoute, readerRoute } from "api/rules/routes";
import { rememberedPanel } from "app/editor/option-panels/memory";
import { type DocumentTab, type PageDefinition, redirect } from "app/frame/page/core";
import { comesByLink, type DocumentAddress, type DocumentPage } from "app/frame/page/lifecycle/document-access";
import { setDocumentState, watchForLostSlide } from "app/frame/page/lifecycle/document-state";
import { leaveDocumentPage } from "app/frame/page/lifecycle/leaving";
import { type OpenedDocument, openDocument } from "app/frame/page/lifecycle/open-document";
import { handleOpenDocumentError } from "app/frame/page/lifecycle/open-errors";
import { dispatchInOrder, holdForPage, notifyFeatures, stopIfLate, type Visit } from "app/frame/page/lifecycle/visit";
import { classifyError } from "app/services/api-client";
import { entry } from "lib/config";
import { AppError, errorData } from "lib/error";
import { isUuid } from "lib/id";
import { type Route, type RouteState, routeParam } from "lib/router";
import { dispatch } from "store/events";
import { getState } from "store/state";
import { readSub } from "store/subs";

type Opening = OpenedDocument & { readonly route: RouteState };

/** The result is nothing when the page tells, in the document's place, why that did not open. */
type DocumentPageDefinition = PageDefinition<Opening | undefined>;

/**
 * A slide id that is no UUID is dropped here, so the document opens at its first slide without an
 * alert about a lost one.
 */
function addressOf(route: RouteState): DocumentAddress {
  const slideId = routeParam(route, "slideId");
  return {
    workspaceId: routeParam(route, "workspaceId") ?? "",
    documentId: routeParam(route, "documentId") ?? "",
    slideId: isUuid(slideId) ? slideId : undefined,
  };
}

/** These pages are public so that a visitor can be led to a public document; they ask for the log-in themselves. */
function documentPage(
  open: (visit: Visit, address: DocumentAddress) => Promise<OpenedDocument>,
  setUp: (opening: Opening) => void,
): DocumentPageDefinition {
  return {
    public: true,
    async activate(route, isCurrent) {
      const visit = { route, isCurrent };
      const address = addressOf(route);
      try {
        return { ...(await open(visit, address)), route };
      } catch (error) {
        // When this returns instead of throwing, the result is undefined and `onActivated` leaves
        // the set-up out.
        await handleOpenDocumentError(visit, address, error);
        return undefined;
      }
    },
    onActivated: (opening) => opening && setUp(opening),
    deactivate: leaveDocumentPage,
  };
}

function show(opening: Opening, mode: DocumentTab["mode"]): void {
  const { documentId, workspaceId, editorId, access, privilege, manager, route } = opening;
  const content = { entities: manager.document().entities, meta: manager.meta(), seqId: manager.seqId() };
  dispatchInOrder(["workspace/set-current", workspaceId]);
  const slideId = setDocumentState({ documentId, ...content, isPublic: false }, opening.slideId);
  // Only a requested slide that was found is watched; for a lost one `setDocumentState` has given
  // the alert already.
  if (slideId && slideId === opening.slideId && !route.replaced) watchForLostSlide(manager, documentId, slideId);
  const commentId = routeParam(route, "commentId");
  // The tab gets the slide really shown, not the one asked for. Access by a shared folder sets
  // both `sharedSpace` and `sharedFolder`. A comment's thread opens in any mode, its panel just in
  // the editor.
  dispatchInOrder(
    ["tabs/set-document", { workspaceId, editorId, documentId, slideId, mode }],
    [
      "location/set",
      {
        guest: access === "via-guest-workspace",
        sharedSpace: access === "via-shared-space" || access === "via-shared-folder",
        sharedFolder: access === "via-shared-folder",
        privateSpace: access === "private-space",
      },
    ],
    commentId !== undefined && mode === "editor" && ["option-panels/open", "comments"],
    commentId !== undefined && ["comments/open", commentId],
    comesByLink(access) && ["document-access/follow-share", { documentId, privilege }],
  );
}

async function openInEditor(visit: Visit, address: DocumentAddress): Promise<OpenedDocument> {
  const { workspaceId, documentId, slideId } = address;
  const commentId = routeParam(visit.route, "commentId");
  const atComment: Route | undefined =
    slideId && commentId
      ? { name: "reader-comment", params: { workspaceId, documentId, slideId, commentId } }
      : undefined;
  // A phone is sent to the reader before anything is dispatched, so there is nothing to undo.
  if (readSub("window/size-class") === "phone")
    return redirect(atComment ?? readerRoute(workspaceId, documentId, slideId));
  const { document, workspaces } = getState();
  // Read before the dispatch below, which makes this document the current one and would turn the
  // answer to false.
  const isNew = document?.id !== documentId;
  if (isNew) {
    const editorId = workspaces.byId[workspaceId]?.editorId;
    // Sets the document's tab before the loading is done; without a known membership there is no
    // editor id, and the tab waits for `show`.
    dispatchInOrder(
      ["document/set-current", documentId],
      editorId !== undefined && ["tabs/set-document", { workspaceId, editorId, documentId, mode: "editor" }],
    );
  }
  const opened = await openDocument(visit, address);
  // Opening can take a while, so the visit is checked again before the redirects and loads below
  // act for it.
  stopIfLate(visit);
  // The player has no address for a thread.
  if (opened.privilege === "comment" && atComment) return redirect(atComment);
  // Whoever has lost the right to edit meanwhile reads on where they are.
  const isReadingOn = !isNew && visit.route.replaced;
  // "comment" without a thread in the address leads to the player too, just like "view". If this
  // same document was open and the route was merely replaced, the page stays, with the lesser
  // right.
  if (opened.privilege !== "edit" && !isReadingOn) return redirect(playerRoute(workspaceId, documentId, slideId));
  const maySee = opened.manager.meta()?.permissions.has("analytics:read");
  // A replaced route for a document that is already open doesn't load these again; offline they
  // aren't asked for at all.
  if (maySee && getState().online && (isNew || !visit.route.replaced)) loadLinkFeatures(address);
  return opened;
}

function loadLinkFeatures({ workspaceId, documentId }: DocumentAddress): void {
  const features = getState().workspaces.byId[workspaceId]?.features ?? [];
  notifyFeatures(
    features.includes("managed-links") && ["managed-links/load", documentId],
    features.includes("presentation-analytics") && ["presentation-analytics/load-views", documentId],
  );
}

function setUpEditor(opening: Opening): void {
  const { route, documentId, workspaceId, slideId } = opening;
  show(opening, "editor");
  // After `show`, which may have opened the comments; on the route "comment" the remembered panel
  // is left out so as not to take their place.
  notifyFeatures(!route.replaced && route.name !== "comment" && ["option-panels/open", rememberedPanel(documentId)]);
  const [utmSource, tab] = [routeParam(route, "utm_source"), routeParam(route, "tab")];
  if (utmSource) {
    const place = { documentId, workspaceId, slideId, commentId: routeParam(route, "commentId") };
    const attribution = { utmSource, utmCampaign: routeParam(route, "utm_campaign") };
    dispatch(["analytics/track-event", "document/opened-with-attribution", { ...place, ...attribution }]);
  }
  // Without tracks: whoever sent the link must not be able to switch a camera or microphone on.
  if (routeParam(route, "live") === "true") dispatch(["live-collab/local-media-ready", { documentId }]);

  const slide = opening.manager.document().entities[slideId ?? ""];
  // A theme in the address wins over that of the slide. Either must be a UUID for the builder to
  // open.
  const styleId = routeParam(route, "themeId") ?? (slide?.kind === "slide" ? slide.theme : undefined);
  const opensThemeBuilder = route.name === "theme-builder" || route.name === "theme-builder-theme";
  if (opensThemeBuilder && styleId && isUuid(styleId)) dispatchInOrder(["styles/edit", styleId, "route"]);

  if (tab === "presentation-analytics-managed-link" || route.name === "document-analytics") {
    dispatchInOrder([
      "presentation-analytics/open",
      { category: "managed-link", linkId: routeParam(route, "customLink") },
    ]);
  } else if (tab) {
    // Reached for a tab that no branch knows, when the document is already shown.
    throw new Error(`No matching clause: ${tab}`);
  }
}

export const editorPage = documentPage(openInEditor, setUpEditor);
/**
 * Player and reader open with whatever privilege there is and differ just in the mode.
 */
export const playerPage = documentPage(openDocument, (opening) => show(opening, "player"));
export const readerPage = documentPage(openDocument, (opening) => show(opening, "reader"));

export const publicPage: PageDefinition<DocumentPage> = {
  public: true,
  restoreSession: true,
  async activate(route, isCurrent) {
    const visit = { route, isCurrent };
    const { documentId, slideId: requested } = addressOf(route);
    const id = ["document-snapshot", documentId] as const;
    const opts = { fetchFlag: route.name === "embed", visit: routeParam(route, "visit") };
    const resources = await holdForPage(visit, [{ id, opts }]).catch((error) => {
      // The order matters: the late visit is dealt with first, then a visit that needs a new code
      // goes back to its link, and after that the error is judged as a refusal. Anything else is
      // passed on.
      stopIfLate(visit);
      if (opts.visit && errorData(error).code === "request-code") return returnToLink(opts.visit, error);
      return isUnavailable(error) ? showUnavailable(error, opts.fetchFlag) : Promise.reject(error);
    });
    const { data, meta, version: seqId } = resources.get(id).snapshot;
    const slide = data.entities[requested ?? ""];
    // A visitor's copy holds no skipped slides, so one that is missing may well be skipped.
    const isShown = slide?.kind === "slide" && slide.visibility !== "hidden";
    const content = { documentId, entities: data.entities, meta, seqId, isPublic: true };
    // A hidden or missing slide is passed as undefined rather than by its id, so the first slide
    // opens without the alert that the slide is gone.
    const slideId = setDocumentState(content, isShown ? requested : undefined);
    return { documentId, slideId, privilege: "view", access: "public" };
  },
  deactivate: leaveDocumentPage,
};

function isUnavailable(error: unknown): boolean {
  const { code, status } = errorData(error);
  return (
    code === "public-document-unavailable" ||
    status === 400 ||
    status === 401 ||
    classifyError(error, { forbiddenOn404: true }) === "forbidden"
  );
}

/** The link's page asks again, or tells that it is off. A visit's token begins with the link's slug. */
function returnToLink(token: string, error: unknown): never {
  // For the token "abc.123" the slug is "abc". `replace` keeps this page out of the history, so
  // going back doesn't lead into it again.
  location.replace(managedLinkUrl(entry("base_external_link_url"), { name: "", slug: token.split(".")[0] ?? "" }));
  // Changing the location doesn't stop the running code, so the throw is what ends the activation.
  throw new AppError("The visit has ended", { reported: true }, error);
}

/** From inside a frame no way leads into the application. */
function showUnavailable(error: unknown, isEmbedded: boolean): never {
  dispatch(["error-page/show", { code: "public-document-unavailable", action: isEmbedded ? "reload" : "home" }]);
  throw new AppError("The public document is not available", { reported: true }, error);
}
