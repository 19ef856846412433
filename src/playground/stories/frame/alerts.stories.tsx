/*
 * Registers the story of what the app reports while work goes on: toasts, banners, alerts by type
 * and upload indicators. Nearly everything is drawn directly from fixed samples on the page. The
 * one exception is the button at the top, which dispatches an event to the store, as the app
 * itself would show an alert.
 */
import type { Alert } from "app/frame/alerts/core";
import { UploadIndicator } from "components/frame/alerts/uploads";
import { AlertBanner, AlertView, NamesSummary, ToastAlert } from "components/frame/alerts/views";
import { Button } from "components/kit/controls/button/views";
import { Row, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { dispatch } from "store/events";

/**
 * The type doubles as the React key below, so each type may occur only once here. What else an
 * entry carries depends on its type: a name, or a count with a workspace name.
 */
const raised: readonly Alert[] = [
  { type: "error" },
  { type: "slide-not-found" },
  { type: "presence/follow", name: "Mira Sato" },
  { type: "presence/followed-user-left", name: "Mira Sato" },
  { type: "invitations-sent", count: 3, workspaceName: "Vesper Line" },
  { type: "workspace/removed", name: "Harbour office" },
];

// The timeout is in milliseconds, so 4000 matches the four seconds on the button. The second toast
// passes elements as its title where the first passes a string, and goes without icon and action.
// For the uploads, the status is also the id and the key, which keeps three indicators for the
// same file name apart.
addStory({ id: "alerts", label: "Alerts", section: "Component | Recipes" }, () => (
  <StoryPage
    title="Alerts"
    description="Tell what happened without stopping the work. They stack at the window’s lower edge."
  >
    <StorySection title="In the window">
      <Row>
        <Button onClick={() => dispatch(["alerts/show", { type: "error", timeout: 4000 }])}>
          Show for four seconds
        </Button>
      </Row>
    </StorySection>
    <StorySection title="Toasts">
      <ToastAlert icon="success" title="“Board meeting, May” is in Spring plans now" actionLabel="Undo" />
      <ToastAlert
        title={
          <>
            <NamesSummary names={["Mira", "Jonas", "Tomás", "Leyla"]} /> can edit this folder
          </>
        }
      />
    </StorySection>
    <StorySection title="Banners">
      <AlertBanner title="No connection" info="Go on working. It is saved here and sent later." />
      <AlertBanner info="The link is switched off." closeLabel="Undo" />
      <AlertBanner info="Preparing your PowerPoint file…" noClose />
    </StorySection>
    <StorySection title="By type">
      {raised.map((alert) => (
        <AlertView key={alert.type} alert={alert} />
      ))}
    </StorySection>
    <StorySection title="Uploads">
      {(["uploading", "transcoding", "ready"] as const).map((status) => (
        <UploadIndicator key={status} upload={{ id: status, status, fileName: "Night train at the viaduct.mp4" }} />
      ))}
    </StorySection>
  </StoryPage>
));
