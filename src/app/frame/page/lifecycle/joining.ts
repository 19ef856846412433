/*
 * Redeems the token of an invitation or share link for the signed-in person and leads them on to a
 * presentation, the welcome or the dashboard. Both pages take the same path: send the token, turn
 * a refusal into a message and a redirect to the last workspace, else put the joined workspace in
 * the store and redirect. A redirect never resolves but ends the activation as a rejection, so
 * nothing after a failed request runs. The brand lookup by domain stands apart from this and gives
 * its result to the caller as well as to the store.
 */
import type { Brand } from "api/media";
import type { Workspace } from "api/objects";
import { editorRoute } from "api/rules/routes";
import type { ErrorDialogKey } from "api/shell";
import { type PageDefinition, redirect } from "app/frame/page/core";
import { detourAlert, dispatchInOrder, signedInUser } from "app/frame/page/lifecycle/visit";
import { workspaceJoinedEvent } from "app/services/analytics/core";
import { classifyError, errorBody, isTransient, publicRequest, request } from "app/services/api-client";
import { t } from "app/services/l10n";
import { withAbortSignalTimeout } from "lib/async/promise";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import type { ResponseErrorData } from "lib/net/fetch";
import { type RouteState, routeParam } from "lib/router";
import { dispatch } from "store/events";
import { readSub } from "store/subs";

const BRAND_LIMIT_MS = 2000;
const log = logger("app/frame/page/lifecycle/joining");

/** Joins and leads on. */
export const invitationPage: PageDefinition<never> = {
  async activate(route) {
    const params = { userId: signedInUser().userId, invitationToken: routeParam(route, "invitationToken") ?? "" };
    const workspace = await request({ path: "/join-workspace-by-invitation", params }).catch((error) => {
      // Throws for an ended session or a request that got no answer, and then neither the dialog
      // nor the redirect below happens.
      keepLinkIfUnanswered(error);
      dispatchInOrder(["dialog/show", "error", ...refusalOf(error)]);
      return redirect({ name: "last-workspace" });
    });
    // Comes before the redirect because this adds the workspace to the store, and the welcome sub
    // below is asked about that same workspace.
    noteJoined(workspace, route);
    const { workspaceId } = workspace;
    const documentId = routeParam(route, "documentId");
    if (documentId) return redirect(editorRoute(workspaceId, documentId));
    return redirect({
      name: readSub("dashboard/show-welcome", workspaceId) ? "welcome" : "dashboard",
      params: { workspaceId },
    });
  },
};

/** Takes what a share link's mail grants, and opens the presentation. */
export const shareLinkPage: PageDefinition<never> = {
  async activate(route) {
    const params = { shareToken: routeParam(route, "shareToken") ?? "" };
    const { workspace, workspaceId, documentId } = await request({ path: "/join-by-share-token", params }).catch(
      (error) => {
        // Wider than for invitations: a transient error is thrown on here even when it carries a
        // status.
        if (isTransient(error) || classifyError(error) === "invalid-session") throw error;
        const message =
          errorData(error).status === 422
            ? t("page/share-link-for-another", { email: signedInUser().email })
            : t("page/share-link-refused");
        dispatch(detourAlert(message));
        return redirect({ name: "last-workspace" });
      },
    );
    // The answer may come without a workspace; then there is nothing to add or track, and the
    // document is opened all the same.
    if (workspace) noteJoined(workspace, route);
    return redirect(editorRoute(workspaceId, documentId));
  },
};

/** The link may be good: its address stays, to be tried again. */
function keepLinkIfUnanswered(error: unknown): void {
  // A transient error that has a status counts as answered, so on the invitation page it ends in a
  // dialog instead of being thrown.
  const hasNoAnswer = isTransient(error) && errorData(error).status === undefined;
  if (hasNoAnswer || classifyError(error) === "invalid-session") throw error;
}

/**
 * The tuple is spread into the "dialog/show" event, so its order is that of the event's arguments.
 * For 400 and 404 the detail is the trace id, for 422 it is the signed-in address, followed by the
 * intended one if the body holds it as a string. Another status, such as 500, or none at all gives
 * the key alone.
 */
function refusalOf(error: unknown): readonly [key: ErrorDialogKey, detail?: string, intendedFor?: string] {
  const { status, headers } = errorData(error) as Partial<ResponseErrorData>;
  const traceId = headers?.["x-amzn-trace-id"];
  if (status === 400) return ["invitation-malformed", traceId];
  if (status === 404) return ["invitation-not-found", traceId];
  if (status !== 422) return ["invitation-failed"];
  const { email } = errorBody(errorData(error));
  return ["invitation-for-another-address", signedInUser().email, typeof email === "string" ? email : undefined];
}

function noteJoined(workspace: Workspace, route: RouteState): void {
  const { workspaceId, name: workspaceName } = workspace;
  const [name, properties] = workspaceJoinedEvent({ workspaceId, workspaceName, joinMethod: "by invitation" });
  const attribution = { utmSource: routeParam(route, "utm_source"), utmCampaign: routeParam(route, "utm_campaign") };
  // The attribution is spread last, so it wins over an analytics property of the same name.
  dispatch(["analytics/track-event", name, { ...properties, ...attribution }]);
  dispatchInOrder(["workspace/add", workspace]);
}

/** At most 2 s; never fails. Stored with "workspace/set-brand-details". */
export async function fetchBrandDetails(domain: string): Promise<Brand | undefined> {
  const lookUp = (signal: AbortSignal) =>
    publicRequest({ path: "/media/brandfetch/search", params: { domain }, signal });
  // A failed or timed-out request becomes undefined and so takes the same way out as a brand
  // without a name: nothing is stored.
  const brand = await withAbortSignalTimeout(lookUp, BRAND_LIMIT_MS).catch((error) => {
    log.error("Failure when trying to fetch brand details", error);
    return undefined;
  });
  if (!brand?.name) {
    log.info("No brand details found");
    return undefined;
  }
  dispatchInOrder(["workspace/set-brand-details", { name: brand.name, logo: brandLogo(brand) }]);
  return brand;
}

/** For a small square: a symbol before a word mark, and pixels before a drawing, which could carry scripts. */
export function brandLogo({ logos }: Brand): string | undefined {
  // Sorts by wanted type and drops other types. Only the first logo's formats are then looked at:
  // an icon with svg and png gives the png, but an icon with svg alone gives the svg even if a
  // symbol has a png. Without a matching logo the result is undefined.
  const byType = ["icon", "symbol", "logo"].flatMap((wanted) => logos.filter(({ type }) => type === wanted));
  const formats = byType[0]?.formats ?? [];
  return (formats.find(({ format }) => format !== "svg") ?? formats[0])?.src;
}
