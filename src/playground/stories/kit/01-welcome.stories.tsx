import { CountBadge } from "components/badge/views";
import { Link } from "components/link/views";
import { schema } from "lib/schema";
import { NavSection, StoryPage, StorySection } from "playground/playbook/layout";
import { storyRoute } from "playground/playbook/navigation";
import { PreviewCard } from "playground/playbook/preview";
import { CodePreview, registerStory, SchemaView } from "playground/playbook/story";
import * as z from "zod/mini";

const PRINCIPLES = {
  "The slide is loudest":
    "The interface is white, grey and one blue. Blue says: this is selected, this is the next step, here is the focus.",
  "Wells and edges":
    "A well holds a value, an edge does something. Icons alone have neither until the pointer is there.",
  "Space first": "Then tone, then a line. Use the first that separates well enough, and only that one.",
  "Weight before size": "Titles in panels are bold, not bigger. What is second in rank is greyer, not smaller.",
  "Nothing moves by itself":
    "A menu comes 6 px from its trigger, a notice 12 px from its edge. Nothing bounces, nothing jumps.",
};

registerStory("introduction", () => (
  <StoryPage
    title="Introduction"
    description="Every part that Ostrel’s screens are built from, alive and in all its states. Look here before you draw something new."
  >
    {Object.entries(PRINCIPLES).map(([title, text]) => (
      <StorySection key={title} title={title}>
        <p>{text}</p>
      </StorySection>
    ))}
  </StoryPage>
));

const FIRST_STORY = `import { States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";

addStory({ id: "stamp", section: "Component | Primitives" }, () => (
  <StoryPage title="Stamp">
    <StorySection title="States">
      <States of={{ "at rest": <Stamp />, off: <Stamp disabled /> }} />
    </StorySection>
  </StoryPage>
));`;

registerStory("getting-started", () => (
  <StoryPage
    title="Getting started"
    description="A story is one page of this catalogue. Writing one takes a file and a minute."
  >
    <StorySection title="Find a part">
      <p>
        Start with <Link route={storyRoute("button")}>buttons</Link>, <Link route={storyRoute("fields")}>fields</Link>{" "}
        and <Link route={storyRoute("menus")}>menus</Link>. The switch at the top of the side bar shows every page in
        each theme. Entries in italics have no story yet.
      </p>
    </StorySection>
    <StorySection title="Add a story">
      <ol>
        <li>
          Make a file <code>name.stories.tsx</code> under <code>src/playground/stories</code>. It is found by its name.
        </li>
        <li>
          Call <code>registerStory</code> for an entry that the side bar has, <code>addStory</code> for a new one.
        </li>
        <li>Show the states side by side, with real words.</li>
        <li>Run the tests: they check every story for contrast, roles and names, in light and dark.</li>
      </ol>
      <CodePreview copy code={FIRST_STORY} />
    </StorySection>
  </StoryPage>
));

const cardProps = schema(
  z.object({
    title: z.string(),
    component: z.function(),
    description: z.optional(z.string()),
    props: z.optional(z.record(z.string(), z.unknown())),
    controls: z.optional(z.record(z.string(), z.array(z.unknown()))),
    code: z.optional(z.string()),
  }),
);

const CARD = `<PreviewCard
  title="Count badge"
  component={CountBadge}
  props={{ count: 4 }}
  controls={{ count: [0, 4, 1000], max: [9, 99], danger: [true, false] }}
/>`;

registerStory("component-previews", () => (
  <StoryPage
    title="Component previews"
    description="A preview card shows a component at work, radio buttons that change its props, and the code that follows."
  >
    <StorySection title="On this page">
      <NavSection
        title="Sections"
        links={[
          { id: "writing", href: "#writing", active: true },
          { id: "props", href: "#props" },
        ]}
      />
    </StorySection>
    <StorySection id="writing" title="Write this">
      <CodePreview copy code={CARD} />
    </StorySection>
    <PreviewCard
      title="Count badge"
      component={CountBadge}
      props={{ count: 4 }}
      controls={{ count: [0, 4, 1000], max: [9, 99], danger: [true, false] }}
    />
    <StorySection id="props" title="The card’s props">
      <SchemaView schema={cardProps} />
    </StorySection>
  </StoryPage>
));
