export { ArrowSteppers, EditableDropDown } from "components/dropdown/editable";
export { SelectableDropdown } from "components/dropdown/selectable";
