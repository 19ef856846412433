/*
 * Builds the panel beside the preview, either for all styles at once or for the style being
 * edited. In the second case it stacks the name, the palettes and one collapsible row per part.
 * Which row is open comes from the store, so a part selected elsewhere opens its row here. The
 * name field alone keeps local state.
 */
import type { StyleEditorState, StyleKey } from "app/text/styles/core";
import { t as styleText } from "app/text/styles/texts";
import { CollapsibleSection, Row, Section } from "components/editor/inspector/views";
import { StyleEditor } from "components/editor/theme-panel/editors";
import { OverviewPalettes, ThemePalettes } from "components/editor/theme-panel/palettes";
import { t } from "components/editor/theme-panel/texts";
import { textStyles } from "model/theme/core";
import type { ResolvedTheme } from "model/types";
import { useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import type { Children, View } from "views";

/**
 * Sets the order of the rows. "bullet" is missing because its colour is edited with the palettes.
 */
const PARTS = ["link", ...textStyles, "shape", "table", "chart"] as const;

const Panel: View<{ label: string; sublabel: string; children: Children }> = ({ label, sublabel, children }) => (
  <aside className="option-panel option-panels-panel-wrap">
    <div className="option-panels-panel-header vertical">
      <h2 className="option-panels-panel-header-label">{label}</h2>
      <div className="option-panels-panel-header-sublabel">{sublabel}</div>
    </div>
    <div className="option-panel-body option-panel-content">{children}</div>
  </aside>
);

/** Keeps its own text, since the style keeps its last name while the field is empty. */
const NameInput: View<{ name: string }> = ({ name }) => {
  // The name is read on mount alone. The panel is keyed by the current style's id, so switching
  // styles mounts a fresh field; without that key the old text would stay.
  const [text, setText] = useState(name);
  return (
    <Section title={t("panel/name")}>
      <Row>
        <input
          type="text"
          className="input big"
          aria-label={t("panel/name")}
          placeholder={t("panel/name-placeholder")}
          value={text}
          onChange={({ target }) => {
            // The field follows the typing even when it is empty, while the event goes out for
            // each change. On blur the text returns to the name that the style has by then.
            setText(target.value);
            dispatch(["style-editor/set-property", "name", target.value]);
          }}
          onBlur={() => setText(name)}
        />
      </Row>
    </Section>
  );
};

const StyleRow: View<{ part: Exclude<StyleKey, "bullet">; open: boolean; theme: ResolvedTheme }> = (props) => {
  const { part, open, theme } = props;
  const row = useRef<HTMLDivElement>(null);
  // Depends on open alone, so editing values does not scroll the panel. "nearest" leaves a row in
  // place that is already in view.
  useEffect(() => {
    if (open) row.current?.scrollIntoView({ block: "nearest", behavior: "smooth" });
  }, [open]);
  // Clicking the open row deselects it. As one part is selected at a time, opening a row closes
  // the one before.
  return (
    <CollapsibleSection
      ref={row}
      title={styleText(`place/${part}`)}
      testId="size-and-position-panel-toggle-btn"
      open={open}
      onToggle={() => dispatch(open ? ["style-editor/deselect-style"] : ["style-editor/select-style", part])}
    >
      <StyleEditor part={part} theme={theme} />
    </CollapsibleSection>
  );
};

export const SidePanel: View<{ state: StyleEditorState; theme: ResolvedTheme }> = ({ state, theme }) =>
  state.overview ? (
    <Panel label={t("panel/all-styles")} sublabel={t("panel/style-count", { count: Object.keys(state.styles).length })}>
      <OverviewPalettes state={state} />
    </Panel>
  ) : (
    <Panel
      key={state.current}
      label={t(state.isNew ? "panel/new" : "panel/edit")}
      sublabel={styleText("styles/used-on", { count: state.slideCount })}
    >
      <NameInput name={theme.name} />
      <ThemePalettes state={state} theme={theme} />
      <div className="style-rows">
        {PARTS.map((part) => (
          <StyleRow key={part} part={part} open={part === state.selected} theme={theme} />
        ))}
      </div>
    </Panel>
  );
