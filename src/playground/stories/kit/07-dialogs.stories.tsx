/*
 * Registers two stories: one opens modals, a confirmation and a bottom sheet, the other opens a
 * second browser window and renders kit views into it. Modals are declared next to their triggers
 * and opened or closed by dispatching an event that carries their id, so the id in the event and
 * the one on the modal must agree. The second window stays part of this React tree through a
 * provider and a portal. Its lifetime is tied to an effect, which closes it when it is replaced or
 * the story goes away.
 */
import { RegisteredViews, registerView } from "components/frame/registered-views/views";
import { Button, IconButton } from "components/kit/controls/button/views";
import { Select } from "components/kit/controls/list/views";
import { LabelledIcon } from "components/kit/icon/views";
import { BottomSheet } from "components/kit/overlays/bottom-sheet/views";
import { Modal } from "components/kit/overlays/modal/views";
import { Item, NamedPopover, Tooltip } from "components/kit/overlays/popover/views";
import { Portal } from "components/kit/overlays/portal/views";
import { listen } from "headless/listen";
import { WindowProvider } from "headless/window";
import { Row, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory, registerStory } from "playground/playbook/story";
import { Keep, useReports } from "playground/stories/kit/samples";
import { type ComponentProps, useEffect, useState } from "react";
import { dispatch } from "store/events";
import type { View } from "views";

const MOVE = "Move to another workspace";

/**
 * Both buttons get the same handler, so in a modal Cancel and Move alike just close it. Without a
 * handler they are only there to be looked at, as in `StillModal`.
 */
const MoveButtons: View<{ onClick?: () => void }> = ({ onClick }) => (
  <>
    <Button className="medium transparent" onClick={onClick}>
      Cancel
    </Button>
    <Button className="medium action" onClick={onClick}>
      Move
    </Button>
  </>
);

/**
 * The choice is kept inside the form, so the callers only name the select and give its first
 * value. That value should be one of the two options.
 */
const MoveForm: View<{ name: `story/${string}`; first: string }> = ({ name, first }) => (
  <div className="story-stack">
    <p className="secondary">Comments move along. People who aren’t members there lose access.</p>
    <Keep first={first}>
      {(selected, onChange) => (
        <Select options={["Harbour office", "Vesper Line"]} matchTriggerWidth {...{ name, selected, onChange }} />
      )}
    </Keep>
  </div>
);

/**
 * `props` are spread after the defaults, so a caller can replace title, width, dim or footer:
 * `dim="strong"` wins over "light". The body can't be replaced this way, since children written in
 * the JSX win over spread ones.
 */
const MoveModal: View<ComponentProps<typeof Modal> & { id: `story/${string}` }> = (props) => (
  <Modal
    title={MOVE}
    width={400}
    dim="light"
    footer={<MoveButtons onClick={() => dispatch(["modal/close", props.id])} />}
    {...props}
  >
    <MoveForm name="story/workspace" first="Vesper Line" />
  </Modal>
);

/** A picture of one: a real modal would take the page's focus. */
const StillModal: View = () => (
  <div className="story-stage" aria-hidden inert>
    <div className="modal">
      <div className="modal-title">
        <div className="modal-title-text">{MOVE}</div>
        <IconButton name="close" />
      </div>
      <div className="modal-body">
        <MoveForm name="story/still-workspace" first="Harbour office" />
      </div>
      <div className="modal-footer">
        <MoveButtons />
      </div>
    </div>
  </div>
);

/**
 * A button together with the modal it opens. Whatever is passed besides `label` goes on to the
 * modal.
 */
const Opener: View<ComponentProps<typeof Modal> & { label: string }> = ({ label, ...modal }) => {
  // "With a way back" becomes "story/with-a-way-back". Labels within a story must therefore
  // differ, and "From menu" would clash with the id used by `FromMenu`. `as const` keeps the type
  // `story/${string}`, which `MoveModal` asks for; without it the id would be a plain `string`.
  const id = `story/${label.toLowerCase().replaceAll(" ", "-")}` as const;
  return (
    <>
      <Button onClick={() => dispatch(["modal/open", id])}>{label}</Button>
      <MoveModal {...modal} id={id} />
    </>
  );
};

/**
 * The modal stands beside the popover, not in its content, so its place in the tree does not
 * depend on the menu, which closes on the very click that opens the modal.
 */
const FromMenu: View = () => (
  <>
    <NamedPopover
      name="story/deck-menu"
      closeOnClick
      trigger={<Button>From a menu</Button>}
      content={<Item title="Move…" onClick={() => dispatch(["modal/open", "story/from-menu"])} />}
    />
    <MoveModal id="story/from-menu" />
  </>
);

registerStory("dialogs", function DialogsStory() {
  const { report, reports } = useReports();
  // Unlike the other openers this event has a third element, the data for the dialog. Its
  // callbacks report which way the question was answered.
  const ask = () =>
    dispatch([
      "modal/open",
      "unsynced-changes",
      { workspaceChange: false, onConfirm: report("confirm"), onCancel: report("cancel") },
    ]);
  return (
    <StoryPage
      title="Dialogs"
      description="A modal holds the focus while it is open and gives it back when it closes. Its button repeats its title."
    >
      <StorySection title="The look">
        <StillModal />
      </StorySection>
      <StorySection title="Modal">
        <Row>
          <Opener label="Standard" />
          <Opener label="Animated" animation="modal" dim="medium" />
          <Opener label="With a way back" updated onBack={report("back")} />
          <Opener label="At the top" top animation="fade" dim="strong" />
          <Opener label="Insistent" noDismiss noEscape />
          <FromMenu />
        </Row>
      </StorySection>
      <StorySection title="Confirmation">
        <Row>
          <Button onClick={ask}>Leave with unsaved changes</Button>
        </Row>
      </StorySection>
      <StorySection title="Bottom sheet">
        <Row>
          <BottomSheet
            button={<Button>Menu for phones</Button>}
            items={[
              { label: <LabelledIcon name="rename" label="Rename" />, onClick: report("rename") },
              { onClick: report("never") },
              {
                label: <LabelledIcon name="trash" label="Delete" />,
                className: "action-delete",
                onClick: report("delete"),
              },
            ]}
          />
        </Row>
        {reports}
      </StorySection>
    </StoryPage>
  );
});

/** A second window with this one's styles, as the speaker view has it. */
function openWindow(): Window | undefined {
  const opened = window.open("", "_blank", "popup,width=560,height=420");
  // `window.open` returns null when the browser blocks the popup. Turned into `undefined`, that
  // means "no second window" to the story's state.
  if (!opened) return undefined;
  const { head, documentElement } = opened.document;
  opened.document.title = "Second window";
  documentElement.dataset.theme = document.documentElement.dataset.theme;
  // The `href` property gives the resolved absolute URL, so the copied link does not depend on the
  // base address of the blank document.
  for (const { href } of document.querySelectorAll<HTMLLinkElement>("link[rel=stylesheet]")) {
    head.append(Object.assign(opened.document.createElement("link"), { rel: "stylesheet", href }));
  }
  // A blank window has an empty body, so this container is made by hand, with the new window's own
  // document.
  opened.document.body.append(Object.assign(opened.document.createElement("div"), { id: "modals" }));
  return opened;
}

const Overlay: View = () => (
  <div className="story-bubble" style={{ right: 72, bottom: 24 }}>
    A view that every window shows
  </div>
);

addStory({ id: "windows", label: "Second window", section: "Component | Recipes" }, function WindowStory() {
  const [second, setSecond] = useState<Window>();
  const [overlay, setOverlay] = useState(false);
  // Runs anew whenever the window changes. If the user closes it, `pagehide` clears the state and
  // the portal below goes with it.
  useEffect(() => {
    if (!second) return;
    const stop = listen(second, { pagehide: () => setSecond(undefined) });
    return () => {
      // Must come before `close`. When a second click has already put a new window into the state,
      // the old one's `pagehide` would otherwise reset that state and take the new window away
      // too.
      stop();
      second.close();
    };
  }, [second]);
  // What `registerView` returns becomes the effect's cleanup, so switching the overlay off or
  // leaving the story unregisters it.
  useEffect(() => (overlay ? registerView("story", Overlay) : undefined), [overlay]);
  // The provider wraps the portal, so that the portal and the views inside it find the second
  // window. They still belong to this React tree and share its state: registering the overlay here
  // reaches the `RegisteredViews` over there.
  return (
    <StoryPage
      title="Second window"
      description="Views work in the document they are in: menus, hints and dialogs open where their trigger is."
    >
      <StorySection title="Window">
        <Row>
          <Button onClick={() => setSecond(openWindow())}>Open a second window</Button>
        </Row>
      </StorySection>
      <StorySection title="Registered views">
        <Row>
          <Button onClick={() => setOverlay(!overlay)}>
            {overlay ? "Take the overlay away" : "Register an overlay"}
          </Button>
        </Row>
      </StorySection>
      {second && (
        <WindowProvider window={second}>
          <Portal>
            <div className="story-row story-window">
              <Tooltip label="Shown in this window">
                <Button>Hint</Button>
              </Tooltip>
              <FromMenu />
              <RegisteredViews />
            </div>
          </Portal>
        </WindowProvider>
      )}
    </StoryPage>
  );
});
