import { presentationUrl } from "api/rules/routes";
import type { AppState } from "app/state";
import { entry } from "lib/config";
import { appendPath } from "lib/net/url";
import { buildPath, routeParam } from "lib/router";
import type { SlideId } from "model/types";

/** To the open presentation: the link for everybody where there is one, else that for people who may open it. */
export function shareLink({ document, route }: AppState, slideId?: SlideId): string {
  const [base, documentId] = [entry("base_web_url"), document?.id ?? ""];
  const workspaceId = routeParam(route, "workspaceId");
  if (workspaceId && !document?.meta?.public) return presentationUrl(base, workspaceId, documentId, slideId);
  return appendPath(
    base,
    slideId
      ? buildPath({ name: "public-slide", params: { documentId, slideId } })
      : buildPath({ name: "public-document", params: { documentId } }),
  );
}
