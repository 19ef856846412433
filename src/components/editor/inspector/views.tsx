export { CheckboxRow } from "components/editor/inspector/checkbox-row";
export { CollapsibleRow, CollapsibleSection } from "components/editor/inspector/collapsible";
export { RadioGroup } from "components/editor/inspector/radio-group";
export { FlexRow, GapRow, LabelledRow, Row, Section, SectionTitle } from "components/editor/inspector/rows";
export { FontStyleSelect, TextAlignmentButtons, VerticalAlignSelect } from "components/editor/inspector/text";
