/*
 * Registers two stories: one for confirmations and app updates, one for the offer of a link during
 * an export. The dialogs are drawn in place from fixed props, and their callbacks do nothing. Only
 * the buttons under "In the window" go through the store, by dispatching the events in openers.
 */
import type { Confirmation } from "app/frame/dialogs/types";
import { errorDialogProps } from "components/frame/dialogs/error-dialog";
import { ConfirmationDialog } from "components/frame/dialogs/views";
import { AutoUpdaterDialog, UpdateBanner } from "components/frame/update/views";
import { ExportIncentiveModal, incentiveTexts } from "components/import-export/export-incentive/views";
import { Button } from "components/kit/controls/button/views";
import { mapValues } from "lib/collections";
import { Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory, registerStory } from "playground/playbook/story";
import { dispatch } from "store/events";
import type { AppEvent } from "store/registry";
import "./styles.css";

/**
 * Fills the required callbacks, so pressing a button in a drawn dialog changes nothing.
 */
const nothing = () => undefined;

/**
 * Shared by the drawn question and the Ask button, so both show the same text.
 */
const deleting: Confirmation = {
  message: "Delete “Spring plans”?",
  comment: "Its 11 presentations go to the trash with it.",
  confirmLabel: "Delete",
  confirmClassName: "error",
};

/**
 * The keys become the captions. Failure gets its props from errorDialogProps, so it follows the
 * app's own wording for that error key.
 */
const questions: Readonly<Record<string, Confirmation>> = {
  Question: {
    message: "Move to Harbour office?",
    comment: "Everybody there can see and change it.",
    confirmLabel: "Move",
  },
  Destroying: deleting,
  "Without header": { message: "Publish this template?", hideHeader: true, confirmLabel: "Publish" },
  Failure: errorDialogProps({ key: "invitation-for-another-address", detail: "anna@vesper.example" }),
};

/**
 * Each value is a whole event, ready for dispatch, and each key is a button's label. The only
 * event that Ask carries is the one that closes the dialog, so nothing is deleted.
 */
const openers: Readonly<Record<string, AppEvent>> = {
  Ask: ["confirmation-dialog/open", { props: deleting, event: ["confirmation-dialog/close"] }],
  Fail: ["dialog/show", "error", "invitation-failed", "1-6581a2c4"],
  "Leave a call": ["modal/open", "leave-confirmation", { target: "dashboard", onConfirm: nothing, onCancel: nothing }],
};

/**
 * One set of props for each status, used for the dialog and the banner alike. Progress and version
 * are passed with every status, also where no download is running.
 */
const updates = (
  ["checking-for-update", "download-progress", "update-downloaded", "update-not-available"] as const
).map((status) => ({ status, progress: 64, version: "1.4.0", onInstall: nothing, onClose: nothing }));

// The update dialogs are labelled by status, which therefore has to be unique. The banners stand
// outside States, each in a bar of its own.
addStory({ id: "window-dialogs", label: "Questions and updates", section: "Component | Recipes" }, () => (
  <StoryPage title="Questions and updates" description="What the window asks and tells, whichever page it shows.">
    <StorySection title="In the window">
      <Row>
        {Object.entries(openers).map(([label, event]) => (
          <Button key={label} onClick={() => dispatch(event)}>
            {label}
          </Button>
        ))}
      </Row>
    </StorySection>
    <StorySection title="Questions">
      <States
        width={360}
        of={mapValues(questions, (props) => <ConfirmationDialog {...props} onConfirm={nothing} onCancel={nothing} />)}
      />
    </StorySection>
    <StorySection title="Update dialog">
      <States
        width={480}
        of={Object.fromEntries(
          updates.map((update) => [update.status, <AutoUpdaterDialog key={update.status} {...update} />]),
        )}
      />
    </StorySection>
    <StorySection title="Update banner">
      {updates.map((update) => (
        <div key={update.status} className="story-bar">
          <UpdateBanner {...update} />
        </div>
      ))}
    </StorySection>
  </StoryPage>
));

/**
 * The surrounding element supplies the modal class, since the content is drawn here without being
 * opened as a modal.
 */
const incentive = (format: "pdf" | "pptx") => (
  <div className="modal">
    <ExportIncentiveModal texts={incentiveTexts(format)} onClose={nothing} onDismiss={nothing} onShare={nothing} />
  </div>
);

// Unlike addStory, this sets the view alone and brings no side bar entry; a place in the list has
// to come from the navigation.
registerStory("export-link-incentive-modal", () => (
  <StoryPage title="Export link incentive" description="Offers a link while a file is being made.">
    <StorySection>
      <States of={{ PDF: incentive("pdf"), PowerPoint: incentive("pptx") }} />
    </StorySection>
  </StoryPage>
));
