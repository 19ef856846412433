/*
 * Registers the pages for buttons, links and file choosers. The button page runs each entry of
 * KINDS through ButtonStates, so all kinds are compared in the same states, and then shows sizes,
 * the related button components, a live preview and the props schema. inEveryState hands each
 * sample a set of props to spread, and states peculiar to one component are added beside it. The
 * first import binds no name: it is loaded for its effects alone, so it shouldn't be dropped as
 * unused.
 */
import "app/editor/option-panels/subs";
import { propsSchemas } from "app/services/specs/props";
import { DesignPanelToggle } from "components/editor/design-panel/views";
import { Button, IconButton, LabeledIconButton } from "components/kit/controls/button/views";
import { FileInputButton } from "components/kit/controls/file-input/views";
import { Link } from "components/kit/controls/link/views";
import { ToolbarButton } from "components/kit/controls/toolbar/views";
import { SvgIcon } from "components/kit/icon/views";
import { Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { storyRoute } from "playground/playbook/navigation";
import { PreviewCard } from "playground/playbook/preview";
import { addStory, registerStory, SchemaView } from "playground/playbook/story";
import { ignore, inEveryState, OnDark, useReports } from "playground/stories/kit/samples";
import type { View } from "views";

/**
 * Each row is a section title, the class names and a label; as const keeps the rows fixed triples,
 * so that destructuring gives three known strings. The title is the React key and must be unique.
 * An empty class leaves the button's basic look, and "action error" is two classes in one string.
 */
const KINDS = [
  ["Action", "action", "Invite"],
  ["Plain", "", "Preview"],
  ["Transparent", "transparent", "Cancel"],
  ["Action error", "action error", "Delete"],
  ["Error", "error", "Remove"],
  ["Success", "success", "Accept"],
  ["Upsell", "upsell", "Upgrade"],
] as const;

/**
 * The className comes after the spread and so replaces the one in state. That is why
 * state.className is put back into the array: without it, a state that is shown through a class
 * would look the same as rest. The busy sample isn't handed a state and needs only its kind.
 */
const ButtonStates: View<{ kind: string; label: string }> = ({ kind, label }) => (
  <States
    width={76}
    of={{
      ...inEveryState((state) => (
        <Button {...state} className={[kind, state.className]}>
          {label}
        </Button>
      )),
      busy: (
        <Button className={kind} aria-busy>
          {label}
        </Button>
      ),
    }}
  />
);

// The empty string among the sizes stands for no size class, and its label falls back to "32";
// "tiny" is both class and label. In the icon, labelled and toolbar samples the state is spread
// last, which is enough because they set no class of their own. In the preview card, children has
// no entry in controls, so it stays "Share" while the other three props can be changed.
registerStory("button", () => (
  <StoryPage
    title="Button"
    description="What is pressed has an edge. A screen has one filled blue button, and its label is a verb."
  >
    {KINDS.map(([title, kind, label]) => (
      <StorySection key={title} title={title}>
        <ButtonStates kind={kind} label={label} />
      </StorySection>
    ))}
    <StorySection title="Dark">
      <OnDark>
        <ButtonStates kind="dark" label="Got it" />
      </OnDark>
    </StorySection>
    <StorySection title="Sizes">
      <Row>
        {["tiny", "small", "", "medium", "big", "huge action"].map((size) => (
          <Button key={size} className={size}>
            {size || "32"}
          </Button>
        ))}
        <Button className="has-icon">
          <SvgIcon name="bring-front" />
          To front
        </Button>
        <Button className="has-icon selected">
          <SvgIcon name="grid" />
          Grid
        </Button>
      </Row>
    </StorySection>
    <StorySection title="Icon button">
      <States
        width={76}
        of={{
          ...inEveryState((state) => <IconButton name="sidebar-comments" aria-label="Comments" {...state} />),
          on: <IconButton name="sidebar-comments-active" aria-label="Comments" className="active" />,
          small: <IconButton name="close" aria-label="Close" className="small" />,
        }}
      />
    </StorySection>
    <StorySection title="With a label">
      <States
        width={76}
        of={{
          ...inEveryState((state) => <LabeledIconButton name="image" title="Image" {...state} />),
          on: <LabeledIconButton name="image-filled" title="Image" className="active" />,
        }}
      />
    </StorySection>
    <StorySection title="Toolbar button">
      <States
        width={76}
        of={{
          ...inEveryState((state) => <ToolbarButton label="Lato" trailingIcon="arrow-down-small" {...state} />),
          on: (
            <ToolbarButton selected aria-label="Bold">
              <SvgIcon name="text-bold" />
            </ToolbarButton>
          ),
          badge: <ToolbarButton label="Links" badge={{ count: 3, grey: true }} />,
          "design panel": <DesignPanelToggle source="playbook" />,
        }}
      />
    </StorySection>
    <PreviewCard
      title="Button"
      component={Button}
      props={{ className: "action", disabled: false, "aria-busy": false, children: "Share" }}
      controls={{
        className: ["action", "transparent", "error", "big action", "full"],
        disabled: [false, true],
        "aria-busy": [false, true],
      }}
    />
    <StorySection title="Props">
      <SchemaView schema={propsSchemas.button} />
    </StorySection>
  </StoryPage>
));

// What is passed decides the kind of link: a route, an href or just an onClick. The samples that
// act as buttons get ignore, so clicking them has no effect. Focus is shown through a class
// because just one element in a document can hold the real focus at a time. The id "icons" must
// match the registration in the tokens module.
addStory({ id: "link", section: "Component | Primitives" }, () => (
  <StoryPage title="Link" description="Only links have the hand cursor.">
    <StorySection title="Kinds">
      <States
        of={{
          "to a route": <Link route={storyRoute("icons")}>All icons</Link>,
          "to a new tab": (
            <Link href="/app/playbook" target="_blank">
              This catalogue
            </Link>
          ),
          "a button": <Link onClick={ignore}>Send it again</Link>,
          focus: (
            <Link onClick={ignore} className="focused">
              Send it again
            </Link>
          ),
          off: (
            <Link onClick={ignore} disabled>
              Send it again
            </Link>
          ),
        }}
      />
    </StorySection>
  </StoryPage>
));

// This callback calls a hook, so it has to be rendered as a component and not merely called
// outside a render. The capitalised name lets React's tools and the lint rules for hooks treat it
// as one.
registerStory("file-upload", function FileUploadStory() {
  const { report, reports } = useReports();
  // report is called in two steps: first with the event's name, then with its values. Spreading
  // makes each file name a value of its own, so choosing a.ttf and b.otf reports "files" with two
  // values. The handler reads nothing but the names; no content is loaded or sent from here.
  const onFiles = (files: readonly File[]) => report("files")(...files.map((file) => file.name));
  // All three buttons share one handler, so the log doesn't tell which of them was used. The
  // accept lists differ per button, and onFiles doesn't check the extension again.
  return (
    <StoryPage title="File upload" description="A button that opens the system’s file chooser.">
      <StorySection title="File button">
        <Row>
          <FileInputButton className="action" accept=".pptx" onFiles={onFiles}>
            Choose a presentation
          </FileInputButton>
          <FileInputButton className="has-icon" accept=".ttf,.otf" multiple onFiles={onFiles}>
            <SvgIcon name="upload" />
            Add fonts
          </FileInputButton>
          <FileInputButton accept=".csv" disabled onFiles={onFiles}>
            Import data
          </FileInputButton>
        </Row>
        {reports}
      </StorySection>
    </StoryPage>
  );
});
