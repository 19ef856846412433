export { cleanData } from "app/page/lifecycle/clean-data";
export { dashboardPage, guestWorkspacePage } from "app/page/lifecycle/dashboard";
export { loadTemplateDetails, openModalRoute } from "app/page/lifecycle/dashboard-state";
export type { DocumentAccess, DocumentPage } from "app/page/lifecycle/document-access";
export { editorPage, playerPage, publicPage, readerPage } from "app/page/lifecycle/document-pages";
export { ensureLoggedIn } from "app/page/lifecycle/gate";
export {
  ensureLegalConsent,
  ensureWorkspaceRole,
  ensureWorkspacesLoaded,
  resolveEditorId,
} from "app/page/lifecycle/guards";
export { integrationCallbackPage } from "app/page/lifecycle/integration";
export { fetchBrandDetails, invitationPage } from "app/page/lifecycle/joining";
export { confirmUnsyncedChanges } from "app/page/lifecycle/leaving";
export { currentPageRedirectPage, redirectAfterOnboarding, workspaceRedirectPage } from "app/page/lifecycle/redirects";
export { returnRoute } from "app/page/return-route";
