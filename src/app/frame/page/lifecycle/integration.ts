import { editorRoute } from "api/rules/routes";
import { readAuthorizationState } from "app/data/integrations/core";
import { type PageDefinition, redirect } from "app/frame/page/core";
import { routeParam } from "lib/router";

/** Takes a service's answer, then leads back to the presentation that its state names; without a readable one to "/app". */
export const integrationCallbackPage: PageDefinition<never> = {
  async activate(route) {
    const [code, error] = [routeParam(route, "code"), routeParam(route, "error")];
    const state = routeParam(route, "state") ?? "";
    const { takeAnswer } = await import("app/data/integrations/fx");
    await takeAnswer({ code, state, error });
    const origin = readAuthorizationState(state);
    if (!origin) return redirect({ name: "app" });
    const { workspaceId, documentId, slideId } = origin;
    return redirect(
      documentId ? editorRoute(workspaceId, documentId, slideId) : { name: "dashboard", params: { workspaceId } },
    );
  },
};
