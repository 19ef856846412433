/*
 * Registers two playground stories, one for lists and one for selects, that put the kit's list
 * controls through their states with sample data. A shared set of list props describes how a
 * person is identified and drawn, and the examples spread it and add only what they show. Chosen
 * values live in local state or in a `Keep`, which hands its child function a value and a setter.
 * Clicks and accepted entries go through `report(label)`, which returns the handler, and `reports`
 * is placed in the page beside the examples.
 */
import { SelectableDropdown } from "components/kit/controls/dropdown/views";
import { List, type ListProps, SearchableSelect, Select } from "components/kit/controls/list/views";
import { SelectableList, WorkspaceLabel } from "components/kit/controls/selectable-list/views";
import { avatarColor } from "components/kit/display/avatar/core";
import { Avatar } from "components/kit/display/avatar/views";
import { ItemInner } from "components/kit/overlays/popover/views";
import { States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { ignore, Keep, type Person, people, Still, useReports } from "playground/stories/kit/samples";
import { useMemo, useState } from "react";
import { dispatch } from "store/events";
import type { View } from "views";

const section = "Component | Primitives";

/**
 * The common part of the people examples. Lists spread it whole, while `Suggestions` borrows only
 * `id` and `itemView`, because it passes items it has filtered itself. A change to a row here
 * therefore shows in both stories.
 */
const peopleList: ListProps<Person> = {
  items: people,
  id: (person) => person.id,
  // The avatar is hidden from assistive technology because the title next to it already says the
  // name, which would otherwise be read twice.
  itemView: ({ id, name }) => (
    <ItemInner icon={<Avatar id={id} name={name} className="tiny" aria-hidden />} title={name} />
  ),
};
/**
 * `as const` keeps the keys as the literals "name" and "team" instead of widening them to
 * `string`, so they can be checked against the fields of `Person`. Both stories use this search.
 */
const searchPeople = { keys: ["name", "team"], placeholder: "Find someone" } as const;

/**
 * Has to hold exactly ten names, since `LongList` picks from it with a fixed `% 10`. With a
 * shorter array some rows would read "undefined".
 */
const TOWNS = ["Malmö", "Zürich", "Trieste", "Kraków", "Bergen", "Porto", "Lyon", "Graz", "Gent", "Split"];

const LongList: View = () => {
  const { report, reports } = useReports();
  // Built once per mount, so later renders reuse the same array instead of making 10,000 objects
  // again. The row number makes each name unique, which lets the name serve as the id. Number 12
  // gives "Train 13, Trieste to Graz": 12 % 10 = 2 and (12 * 3 + 1) % 10 = 7. Start and
  // destination never coincide, because n and 3n + 1 always differ by an odd number.
  const trains = useMemo(
    () =>
      Array.from({ length: 10_000 }, (_, number) => ({
        name: `Train ${number + 1}, ${TOWNS[number % 10]} to ${TOWNS[(number * 3 + 1) % 10]}`,
      })),
    [],
  );
  // The virtual list works from fixed sizes: at 32 px a row, the maximum height of 320 px has room
  // for ten rows. If the row's height changes in the styles, `itemSize` has to follow.
  return (
    <StorySection id="long" title="10,000 rows">
      <div className="popover">
        <List
          items={trains}
          id={(train) => train.name}
          itemView={(train) => <ItemInner title={train.name} />}
          search={{ keys: ["name"], placeholder: "Find a train" }}
          virtual={{ itemSize: 32, width: 260, maxHeight: 320, overscan: 2 }}
          onClick={(train) => report("click")(train.name)}
        />
      </div>
      {reports}
    </StorySection>
  );
};

/**
 * Each string is id, label and colour source at once, so the names must be unique. "Vesper Line"
 * is repeated as `currentWorkspaceId` below and has to be renamed in both places.
 */
const WORKSPACES = ["Harbour office", "Vesper Line", "Night school for conductors and stewards"];

addStory({ id: "lists", section }, function ListsStory() {
  const { report, reports } = useReports();
  const onClick = (person: Person) => report("click")(person.name);
  // The lists here differ in who holds the search text: the first passes none, while "nothing
  // found" controls it through a `Keep` that begins with "Xylophone". The selectable list needs
  // the explicit `string | undefined` on its `Keep`, because `undefined` alone as the first value
  // would not let a string id be stored.
  return (
    <StoryPage
      title="Lists"
      description="Rows that the arrow keys walk, with a search field when wanted. Long ones draw only the rows that show."
    >
      <StorySection id="short" title="List">
        <States
          width={232}
          of={{
            "with a search": (
              <Still>
                <List {...peopleList} search={searchPeople} selected={people[1]} onClick={onClick} />
              </Still>
            ),
            "in sections": (
              <Still>
                <List {...peopleList} aria-label="Teams" section={(person) => person.team} onClick={onClick} />
              </Still>
            ),
            "nothing found": (
              <Still>
                <Keep first="Xylophone">
                  {(value, onChange) => (
                    <List {...peopleList} search={{ keys: ["name"], value, onChange }} onClick={onClick} />
                  )}
                </Keep>
              </Still>
            ),
          }}
        />
        {reports}
      </StorySection>
      <LongList />
      <StorySection id="selectable" title="Selectable list">
        <div style={{ maxWidth: 376 }}>
          <Keep<string | undefined> first={undefined}>
            {(selectedId, onSelect) => (
              <SelectableList
                aria-label="Workspaces"
                items={WORKSPACES}
                id={(name) => name}
                label={(name) => (
                  <WorkspaceLabel
                    workspaceId={name}
                    name={name}
                    color={avatarColor(name)}
                    currentWorkspaceId="Vesper Line"
                  />
                )}
                selectedId={selectedId}
                onSelect={onSelect}
                onAccept={report("accept")}
              />
            )}
          </Keep>
        </div>
      </StorySection>
    </StoryPage>
  );
});

/**
 * A text field with a dropdown of matching people below it. Picking a row takes that person's
 * name, accepting takes the text as typed, and both end in `take`.
 */
const Suggestions: View<{ report: (name: string) => void }> = ({ report }) => {
  const [text, setText] = useState("");
  // `name` is an argument, so clearing the field first does not affect what is reported: after
  // typing "ada", accepting still reports "ada".
  function take(name: string): void {
    setText("");
    report(name);
    dispatch(["popover/close"]);
  }
  // Matching ignores case and looks anywhere in the name. An empty field matches everyone, since
  // every string includes the empty one. The fixed `{ current: false }` fills the second parameter
  // of `itemView`, which the shared row does not read.
  return (
    <SelectableDropdown
      name="story/suggestions"
      targetStyle={{ width: "100%" }}
      items={people.filter(({ name }) => name.toLowerCase().includes(text.toLowerCase()))}
      id={peopleList.id}
      itemView={(person) => peopleList.itemView(person, { current: false })}
      empty={<p className="list-empty">Enter invites {text}</p>}
      onSelect={(person) => take(person.name)}
      onAccept={() => take(text)}
      trigger={(field) => (
        <input
          {...field}
          className="input"
          aria-label="Invite"
          placeholder="Name or e-mail"
          value={text}
          onChange={(event) => {
            setText(event.target.value);
            // Typing has to open the popover again, because `take` closes it while the field stays
            // in place. The string must equal the `name` of the dropdown above.
            dispatch(["popover/open", "story/suggestions"]);
          }}
        />
      )}
    />
  );
};

const CHARTS = ["Columns", "Stacked columns", "Bars", "Stacked bars", "Lines", "Areas", "Stacked areas", "Pie"];

addStory({ id: "selects", section }, function SelectsStory() {
  const [chart, setChart] = useState("Lines");
  const [person, setPerson] = useState(people[0]);
  const { report, reports } = useReports();
  // One value behind the six chart selects, so a choice in one shows in the others. Their popover
  // names differ to keep them apart. In the "off" state `onChange={ignore}` comes after the spread
  // and so replaces `setChart`; the other way round it would have no effect.
  const charts = { options: CHARTS, selected: chart, onChange: setChart };
  return (
    <StoryPage title="Selects" description="A select holds a value, so it is a well that can be pressed.">
      <StorySection title="Select">
        <States
          width={112}
          of={{
            "at rest": <Select {...charts} name="story/chart" triggerTestId="chart" matchTriggerWidth />,
            pointer: <Select {...charts} name="story/chart-pointer" triggerClassName="hovered" />,
            pressed: <Select {...charts} name="story/chart-pressed" triggerClassName="pressed" />,
            focus: <Select {...charts} name="story/chart-focus" triggerClassName="focused" />,
            "in sections": (
              <Select
                {...charts}
                name="story/chart-sections"
                section={(name) => (name.startsWith("Stacked") ? "Stacked" : "Plain")}
              />
            ),
            off: <Select {...charts} name="story/chart-off" disabled onChange={ignore} />,
          }}
        />
      </StorySection>
      <StorySection title="With a search">
        <States
          width={232}
          of={{
            "searchable select": (
              <SearchableSelect
                name="story/assignee"
                triggerTestId="assignee"
                matchTriggerWidth
                label={({ name }) => name}
                list={{ ...peopleList, search: searchPeople, selected: person, onClick: setPerson }}
              />
            ),
            "suggestions under a field": <Suggestions report={report("invite")} />,
          }}
        />
        {reports}
      </StorySection>
    </StoryPage>
  );
});
