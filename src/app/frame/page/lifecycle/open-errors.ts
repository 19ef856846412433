/*
 * Decides what a person sees when a document fails to open: the document's new address, an error
 * page in its place, or an alert with a fallback. The error is first sifted for what belongs to
 * others, then the page's resources and the current document are given up, and only then is the
 * outcome shown. The backend's reason is read from the response body, which may sit one level down
 * in the error's cause.
 */
import type { AccessErrorBody } from "api/endpoints";
import { editorRoute, playerRoute } from "api/rules/routes";
import { type ErrorPage, isRefusal } from "app/frame/error-page/core";
import { isRedirect, pageContext, redirect } from "app/frame/page/core";
import type { DocumentAddress } from "app/frame/page/lifecycle/document-access";
import { detourAlert, dispatchInOrder, holdForPage, stopIfLate, type Visit } from "app/frame/page/lifecycle/visit";
import { classifyError, errorBody, isTransient } from "app/services/api-client";
import { t } from "app/services/l10n";
import { entry } from "lib/config";
import { errorData } from "lib/error";
import { logger } from "lib/logging";
import type { Route } from "lib/router";
import { getState } from "store/state";

const log = logger("app/frame/page/lifecycle/open-errors");

/** Puts the reason in the document's place. What may pass, or is not about the document, is thrown again. */
export async function handleOpenDocumentError(visit: Visit, address: DocumentAddress, error: unknown): Promise<void> {
  stopIfLate(visit);
  const { workspaceId, documentId } = address;
  const { status, reported } = errorData(error);
  if (isRedirect(error) || reported || classifyError(error) === "invalid-session") throw error;
  // Offline, a transient error goes on instead and becomes the "offline" page below.
  if (isTransient(error) && getState().online) throw error;

  await holdForPage(visit, []);
  const page = errorPageFor(error, workspaceId);
  const isRefused = isRefusal(page);
  const newRoute = routeAfterMove(visit, error);
  // On the desktop the tab stays until the error page in it is left.
  const closesTab = newRoute || (isRefused ? !entry("desktop-app") : !page);
  dispatchInOrder(["document/set-current"], closesTab && ["tabs/close-document", { documentId }]);
  if (newRoute) return redirect(newRoute);
  log[isRefused || page?.code === "offline" ? "warn" : "error"]("Error while opening document", error);
  if (page) return dispatchInOrder(["document/set-open-error", page]);

  dispatchInOrder(detourAlert(t("page/open-failed")));
  // The redirect throws, so the fallback below is for every status but 400.
  if (status === 400) await redirect({ name: "dashboard", params: { workspaceId } });
  dispatchInOrder(["document/open-fallback"]);
}

function refusalBody(error: unknown) {
  // The cause goes first because a wrapping "no-access" error has no response of its own.
  return errorBody(errorData(error instanceof Error && error.cause ? error.cause : error));
}

/** The copy's slides have ids of their own, so it opens at its beginning. */
function routeAfterMove({ route }: Visit, error: unknown): Route | undefined {
  const { movedTo } = refusalBody(error) as Partial<AccessErrorBody>;
  const routeTo = pageContext(route) === "player" ? playerRoute : editorRoute;
  // Without a new address in the body this is undefined, and the error page is chosen instead.
  return movedTo && routeTo(movedTo.workspaceId, movedTo.documentId);
}

function errorPageFor(error: unknown, workspaceId: DocumentAddress["workspaceId"]): ErrorPage | undefined {
  const action = getState().session.user ? "dashboard" : "reload";
  if (isTransient(error)) return { code: "offline", action };
  if (errorData(error).code === "unsupported-schema-version") {
    return { code: "unsupported-schema-version", action: "reload" };
  }
  const kind = classifyError(error, { forbiddenOn404: true });
  if (kind !== "forbidden" && kind !== "no-access" && kind !== "request-code") return undefined;

  // A deletion or move is told before anything else. Only a body with code "no-access" leads to
  // the detailed page; other refusals get the plain one.
  const body = refusalBody(error);
  if (body.reason === "deleted") return { code: "document-deleted", action };
  if (body.reason === "moved") return { code: "document-moved", action };
  if (body.code !== "no-access") return { code: "no-access", action };
  // The body's fields are unchecked, so anything but a string counts as absent. The owner is shown
  // only with both name and email.
  const text = (key: string) => (typeof body[key] === "string" ? body[key] : undefined);
  const [name, email, workspaceName] = [text("ownerName"), text("email"), text("workspaceName")];
  return {
    code: "access-error",
    action,
    owner: name && email ? { name, email } : undefined,
    workspace: workspaceName ? { workspaceId, name: workspaceName, picture: text("workspacePicture") } : undefined,
  };
}
