/*
 * Registers a page of text fields and a page of number fields, sliders and drop-downs. The text
 * samples are mostly plain inputs that keep what is typed by themselves, shown in the states that
 * inFieldStates produces. The numeric sections each call useValue, which holds one number and logs
 * what the controls report. Controls that spread the same props therefore move together within a
 * section, while the sections stay independent of each other.
 */
import { Button } from "components/kit/controls/button/views";
import { ArrowSteppers, EditableDropDown } from "components/kit/controls/dropdown/views";
import { EditableLabel } from "components/kit/controls/editable-label/views";
import { ActiveInput, DebouncedInput, LabeledInput, SliderInput } from "components/kit/controls/input/views";
import { SvgIcon } from "components/kit/icon/views";
import { Row, States, StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { each, ignore, useReports } from "playground/stories/kit/samples";
import { useState } from "react";
import type { View } from "views";

/**
 * Shared by both addStory calls, so that the two pages stay in the same section.
 */
const section = "Component | Primitives";

/**
 * Captions mapped to the class that imitates each state; at rest needs none. Being disabled is an
 * attribute and not a class, so it isn't in this table and is added by inFieldStates.
 */
const FIELD_STATES = { "at rest": "", pointer: "hovered", focus: "focused", invalid: "invalid" };
/**
 * The sample is called as a plain function, not rendered as a component, so it mustn't use hooks:
 * they would count as the caller's. It runs five times, four with a class and once with disabled,
 * and the results are keyed "at rest", "pointer", "focus", "invalid" and "off".
 */
const inFieldStates = (sample: View<{ className?: string; disabled?: boolean }>) => ({
  ...Object.fromEntries(Object.entries(FIELD_STATES).map(([name, className]) => [name, sample({ className })])),
  off: sample({ disabled: true }),
});

/**
 * A component of its own because it needs state, which keeps the page's callback free of hooks.
 */
const Labels: View = () => {
  const [name, setName] = useState("Vesper Line");
  const { report, reports } = useReports();
  // The accepted text has to be stored, since the label is given its text from here: without
  // setName the old name would be passed again. Aborting is only logged, so the stored name stays.
  // The other samples have fixed texts and ignore what is accepted.
  function accept(text: string): void {
    setName(text);
    report("accept")(text);
  }
  return (
    <StorySection id="labels" title="Editable label">
      <States
        width={176}
        of={{
          editable: (
            <EditableLabel
              text={name}
              placeholder="Untitled"
              showEditIcon
              onAccept={accept}
              onAbort={report("abort")}
            />
          ),
          long: <EditableLabel text="Breakfast on board: suppliers, prices and menus" onAccept={ignore} />,
          empty: <EditableLabel text="" placeholder="Untitled" onAccept={ignore} />,
          off: <EditableLabel text="Board meeting" disabled onAccept={ignore} />,
        }}
      />
      {reports}
    </StorySection>
  );
};

// defaultValue leaves these inputs uncontrolled, so they can be typed in without a handler; value
// without onChange would make React hold them fixed. Inputs that stand alone need an aria-label,
// while those in the form get their name from the label element around them. In the samples with
// an icon, the state's class goes on the input and not on the div around it.
addStory({ id: "fields", section }, () => (
  <StoryPage
    title="Fields"
    description="What holds a value is a well: tinted, without a border. A plain field is an input with the class “input”."
  >
    <StorySection title="Text">
      <States
        width={136}
        of={inFieldStates(({ className, disabled }) => (
          <input className={`input ${className}`} disabled={disabled} aria-label="Name" defaultValue="Vesper Line" />
        ))}
      />
    </StorySection>
    <StorySection title="With an icon">
      <States
        width={136}
        of={inFieldStates(({ className, disabled }) => (
          <div className="field">
            <SvgIcon name="search" />
            <input
              className={`input ${className}`}
              disabled={disabled}
              aria-label="Search pictures"
              placeholder="Search pictures"
            />
          </div>
        ))}
      />
    </StorySection>
    <StorySection title="Sizes">
      <States
        width={136}
        of={each(["tiny", "small", "big", "blend-in"], (size) => (
          <input className={`input ${size}`} aria-label="Name" defaultValue="Vesper Line" />
        ))}
      />
    </StorySection>
    <StorySection title="In a form">
      <States
        width={252}
        of={{
          "with a complaint": (
            <label>
              <span className="field-label">E-mail</span>
              <input className="input" aria-invalid defaultValue="mira@vesper" />
              <p className="field-hint error">An address has a point after the @.</p>
            </label>
          ),
          "several lines": (
            <label>
              <span className="field-label">Subject</span>
              <textarea className="input" rows={2} placeholder="What is the talk about?" />
            </label>
          ),
        }}
      />
    </StorySection>
    <Labels />
  </StoryPage>
));

/** A value that previews show and changes store, as the editor's do. */
function useValue(first: number) {
  const [value, setValue] = useState(first);
  const { report, reports } = useReports();
  // Previews and changes both set the value and differ only in the name they are logged under.
  // Setting it on preview is what lets the other controls of the section follow while one is
  // dragged. The source is logged as it comes, and is undefined when the caller gives none.
  const keep = (what: string) => (next: number, source?: string) => {
    setValue(next);
    report(what)(next, source);
  };
  // The three props are bundled so that a control can be wired up with one spread. The log stays
  // outside the bundle because it is something to place on the page, not a prop.
  return { props: { value, onPreview: keep("preview"), onChange: keep("change") }, reports };
}

/**
 * Turns 34 into "34 %", for display.
 */
const percent = (value: number) => `${value} %`;

const NumberField: View = () => {
  const { props, reports } = useValue(34);
  // Decides whether the first field is mounted at all. The number itself lives in useValue, so it
  // outlasts the field and is there again when the field comes back.
  const [shown, setShown] = useState(true);
  // Preventing the default on mouse down keeps the focus where it is, so the first field can be
  // taken away while it is still being edited, and not after it has lost focus. The steppers work
  // from the shared value and report a change directly: from 34, up gives 35 and down gives 33.
  // The "values differ" field gets no value, yet what is entered there still reaches the other
  // fields through onChange.
  return (
    <StorySection id="number" title="Number field">
      <States
        width={120}
        of={{
          "0 to 100": shown && <DebouncedInput {...props} aria-label="Opacity" min={0} max={100} format={percent} />,
          "steps of 0.1": <DebouncedInput {...props} aria-label="Spacing" step={0.1} />,
          "with steppers": (
            <div className="field">
              <SvgIcon name="width-new" />
              <DebouncedInput {...props} aria-label="Width" />
              <ArrowSteppers
                onUp={() => props.onChange(props.value + 1)}
                onDown={() => props.onChange(props.value - 1)}
              />
            </div>
          ),
          "values differ": <DebouncedInput aria-label="Height" placeholder="Mixed" onChange={props.onChange} />,
          off: <DebouncedInput aria-label="Rotation" value={90} disabled />,
        }}
      />
      <Row>
        <Button className="small" onMouseDown={(event) => event.preventDefault()} onClick={() => setShown(!shown)}>
          {shown ? "Take the first field away" : "Bring it back"}
        </Button>
      </Row>
      {reports}
    </StorySection>
  );
};

/**
 * Seven of the eight samples share one value, starting at 40, so dragging any of them moves the
 * rest; "off" has a fixed 60. The starting value isn't among the steps 0, 25, 50 and 100, which
 * shows the stepped slider with a value between two of its steps.
 */
const Sliders: View = () => {
  const { props, reports } = useValue(40);
  return (
    <StorySection id="sliders" title="Sliders">
      <States
        width={224}
        of={{
          "with a field": <SliderInput {...props} aria-label="Corners" format={percent} />,
          "with steps": <SliderInput {...props} aria-label="Blur" steps={[0, 25, 50, 100]} />,
          alone: <ActiveInput {...props} aria-label="Volume" />,
          "with a caption": <LabeledInput {...props} caption="Zoom" />,
          "with its value": <LabeledInput {...props} aria-label="Gap" />,
          pointer: <ActiveInput {...props} aria-label="Speed" className="hovered" />,
          focus: <ActiveInput {...props} aria-label="Size" className="focus-shown" />,
          off: <SliderInput value={60} aria-label="Shadow" disabled />,
        }}
      />
      {reports}
    </StorySection>
  );
};

/**
 * The three drop-downs share one value but have different names, which keeps them distinct from
 * one another.
 */
const FontSize: View = () => {
  const { props, reports } = useValue(24);
  // The list is narrower than the range: it ends at 128 while max is 400, so a size such as 200 is
  // within the limits without being listed. The starting 24 is in the list.
  const sizes = { ...props, min: 1, max: 400, values: [8, 12, 16, 20, 24, 32, 40, 48, 64, 80, 96, 128] };
  return (
    <StorySection id="drop-down" title="With a list">
      <States
        width={160}
        of={{
          "with steppers": <EditableDropDown {...sizes} name="story/font-size" label="Size" steppers />,
          plain: <EditableDropDown {...sizes} name="story/line-height" aria-label="Line height" />,
          off: <EditableDropDown {...sizes} name="story/size-off" aria-label="Indent" disabled />,
        }}
      />
      {reports}
    </StorySection>
  );
};

// The sections are separate components so that each has its own number and its own log; calling
// useValue once up here would tie them all together.
addStory({ id: "numbers", label: "Numbers and sliders", section }, () => (
  <StoryPage
    title="Numbers and sliders"
    description="They preview while a value is on its way, and report it once when it stands."
  >
    <NumberField />
    <Sliders />
    <FontSize />
  </StoryPage>
));
