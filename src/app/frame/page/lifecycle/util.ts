export { cleanData } from "app/frame/page/lifecycle/clean-data";
export { dashboardPage, guestWorkspacePage } from "app/frame/page/lifecycle/dashboard";
export { editorPage, playerPage, publicPage, readerPage } from "app/frame/page/lifecycle/document-pages";
export { ensureLoggedIn } from "app/frame/page/lifecycle/gate";
export { ensureLegalConsent, ensureWorkspacesLoaded } from "app/frame/page/lifecycle/guards";
export { integrationCallbackPage } from "app/frame/page/lifecycle/integration";
export { fetchBrandDetails, invitationPage } from "app/frame/page/lifecycle/joining";
export { redirectAfterOnboarding, workspaceRedirectPage } from "app/frame/page/lifecycle/redirects";
export { returnRoute } from "app/frame/page/return-route";
