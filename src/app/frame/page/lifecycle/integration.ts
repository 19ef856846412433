import { editorRoute } from "api/rules/routes";
import { readAuthorizationState } from "app/data/integrations/core";
import { completeAuthorization, reportIntegrationError } from "app/data/integrations/fx";
import { type PageDefinition, redirect } from "app/frame/page/core";
import { logger } from "lib/logging";
import { routeParam } from "lib/router";

const log = logger("app/frame/page/lifecycle/integration");

/** Takes a service's answer, then leads back to the presentation that its state names; without a readable one to "/app". */
export const integrationCallbackPage: PageDefinition<never> = {
  async activate(route) {
    const [code, error] = [routeParam(route, "code"), routeParam(route, "error")];
    const state = routeParam(route, "state") ?? "";
    if (error && error !== "access_denied") {
      log.error("Unexpected error code:", error);
      reportIntegrationError();
    } else if (code && !error) {
      await completeAuthorization({ code, state }).catch((failure) => reportIntegrationError(undefined, failure));
    }
    const origin = readAuthorizationState(state);
    if (!origin) return redirect({ name: "app" });
    const { workspaceId, documentId, slideId } = origin;
    return redirect(
      documentId ? editorRoute(workspaceId, documentId, slideId) : { name: "dashboard", params: { workspaceId } },
    );
  },
};
