/*
 * Registers three catalogue pages: an introduction, a guide to adding a story and a guide to the
 * preview card. Importing the module is enough to register them, and each page's JSX is built when
 * its callback is called. The callbacks draw on constants declared just before them: PRINCIPLES
 * becomes one section per entry, two template strings are shown as code to copy, and cardProps
 * goes to SchemaView. The one choice this module tracks itself is the active link on the last
 * page, held by Keep.
 */
import { Button, IconButton } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Avatar } from "components/kit/display/avatar/views";
import { CountBadge } from "components/kit/display/badge/views";
import { schema } from "lib/schema";
import { NavSection, Row, StoryPage, StorySection } from "playground/playbook/layout";
import { storyRoute } from "playground/playbook/navigation";
import { PreviewCard } from "playground/playbook/preview";
import { CodePreview, registerStory, SchemaView } from "playground/playbook/story";
import { Keep, people } from "playground/stories/kit/samples";
import * as z from "zod/mini";

/**
 * The samples are elements created once, when the module loads, so an entry can't depend on
 * anything known only at render time. The title doubles as the React key and must stay unique. An
 * entry may leave out its sample and then shows text alone. Among the people, index 0 gets the
 * class "own" and the others get false in its place, so the order of that list decides who is
 * drawn as oneself.
 */
const PRINCIPLES = [
  {
    title: "The slide is loudest",
    text: "The interface is white, grey and one blue. Blue says: this is selected, this is the next step, here is the focus.",
    sample: (
      <>
        <IconButton name="sidebar-comments-active" className="active" aria-label="Comments" />
        <Button className="action">Share</Button>
        <Button className="focused">Preview</Button>
      </>
    ),
  },
  {
    title: "Wells and edges",
    text: "A well holds a value, an edge does something. Icons alone have neither until the pointer is there.",
    sample: (
      <>
        <input className="input" style={{ width: 128 }} aria-label="Name" defaultValue="Vesper Line" />
        <Button>Rename</Button>
        <IconButton name="trash" aria-label="Delete" />
      </>
    ),
  },
  {
    title: "People have colours",
    text: "Others’ avatars, cursors and outlines are in their colour. Oneself is grey, like the interface.",
    sample: people.map(({ id, name }, index) => (
      <Avatar key={id} id={id} name={name} className={[index === 0 && "own"]} />
    )),
  },
  {
    title: "Weight before size",
    text: "Titles in panels are bold, not bigger. What is second in rank is greyer, not smaller.",
    sample: (
      <p>
        <strong>Board meeting, May</strong>
        <br />
        <span className="secondary">Mira, ten minutes ago</span>
      </p>
    ),
  },
  {
    title: "Space first",
    text: "Then tone, then a line. Use the first that separates well enough, and only that one.",
  },
  {
    title: "Nothing moves by itself",
    text: "A menu comes 6 px from its trigger, a notice 12 px from its edge. Nothing bounces, nothing jumps.",
  },
];

// Testing the sample before the Row keeps an empty row out of entries that have none, such as
// "Space first".
registerStory("introduction", () => (
  <StoryPage
    title="Introduction"
    description="Every part that Ostrel’s screens are built from, alive and in all its states. Look here before you draw something new."
  >
    {PRINCIPLES.map(({ title, text, sample }) => (
      <StorySection key={title} title={title}>
        <p>{text}</p>
        {sample && <Row>{sample}</Row>}
      </StorySection>
    ))}
  </StoryPage>
));

/**
 * This is text to show, not code that runs, so the type checker doesn't look inside it. When
 * States, StoryPage or addStory change their props, this example has to be changed by hand. Line
 * breaks and indents are part of the string, and a backtick or a dollar sign with a brace would
 * need escaping.
 */
const FIRST_STORY = `import { States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";

addStory({ id: "stamp", section: "Component | Primitives" }, () => (
  <StoryPage title="Stamp">
    <StorySection title="States">
      <States of={{ "at rest": <Stamp />, off: <Stamp disabled /> }} />
    </StorySection>
  </StoryPage>
));`;

// The ids given to storyRoute have to match the ones the pages are registered under: "button" in
// the buttons module, "fields" and "menus" in calls to addStory. The explicit {" "} is needed
// because JSX drops white space that contains a line break, which would glue the link to the next
// word.
registerStory("getting-started", () => (
  <StoryPage
    title="Getting started"
    description="A story is one page of this catalogue. Writing one takes a file and a minute."
  >
    <StorySection title="Find a part">
      <p>
        Start with <Link route={storyRoute("button")}>buttons</Link>, <Link route={storyRoute("fields")}>fields</Link>{" "}
        and <Link route={storyRoute("menus")}>menus</Link>. The switch at the top of the side bar shows every page in
        each theme.
      </p>
    </StorySection>
    <StorySection title="Add a story">
      <ol>
        <li>
          Make a file <code>name.stories.tsx</code> under <code>src/playground/stories</code>. It is found by its name.
        </li>
        <li>
          Call <code>registerStory</code> for an entry of the navigation table, <code>addStory</code> for a new one. The
          side bar then lists it.
        </li>
        <li>Show the states side by side, with real words.</li>
        <li>Run the tests: they check every story for contrast, roles and names, in light and dark.</li>
      </ol>
      <CodePreview copy code={FIRST_STORY} />
    </StorySection>
  </StoryPage>
));

/**
 * Describes the card's props for readers; nothing here parses with it. It isn't exported, so
 * PreviewCard can't take its types from it, and a new prop has to be added in both places. The
 * descriptions sit on the inner schema, inside z.optional, so a reader of the schema has to look
 * through that wrapper. For code, a string or false is accepted, but true is not.
 */
const cardProps = schema(
  z.object({
    title: z.string().check(z.describe("The heading, and the component’s name in the code")),
    component: z.function().check(z.describe("What is shown")),
    description: z.optional(z.string().check(z.describe("Above the preview"))),
    className: z.optional(z.string().check(z.describe("Of the preview’s area"))),
    props: z.optional(z.record(z.string(), z.unknown()).check(z.describe("To begin with"))),
    controls: z.optional(z.record(z.string(), z.array(z.unknown())).check(z.describe("The choices for each prop"))),
    code: z.optional(z.union([z.string(), z.literal(false)]).check(z.describe("In place of the code that follows"))),
  }),
);

/**
 * Same card as the live one on the page below, written out as text; change both together. Props
 * start with count alone, while controls also offer max and danger, so those two begin unset.
 */
const CARD = `<PreviewCard
  title="Count badge"
  component={CountBadge}
  props={{ count: 4 }}
  controls={{ count: [0, 4, 1000], max: [9, 99], danger: [false, true] }}
/>`;

// The ids in the link list must equal the ids of the two sections, since "props" becomes the
// address "#props". The links are built inside Keep's function so that active is worked out again
// from the latest choice, starting at "writing".
registerStory("component-previews", () => (
  <StoryPage
    title="Component previews"
    description="A preview card shows a component at work, radio buttons that change its props, and the code that follows."
  >
    <StorySection>
      <Keep first="writing">
        {(chosen, choose) => (
          <NavSection
            title="On this page"
            links={["writing", "props"].map((id) => ({
              id,
              href: `#${id}`,
              active: id === chosen,
              // Records the choice and leaves the jump to the href, so preventing the default here
              // would stop the page from moving. Scrolling by hand doesn't change which link is
              // active.
              onClick: () => choose(id),
            }))}
          />
        )}
      </Keep>
    </StorySection>
    <StorySection id="writing" title="Write this">
      <CodePreview copy code={CARD} />
    </StorySection>
    <PreviewCard
      title="Count badge"
      component={CountBadge}
      props={{ count: 4 }}
      controls={{ count: [0, 4, 1000], max: [9, 99], danger: [false, true] }}
    />
    <StorySection id="props" title="The card’s props">
      <SchemaView schema={cardProps} />
    </StorySection>
  </StoryPage>
));
