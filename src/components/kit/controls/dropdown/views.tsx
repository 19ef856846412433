export { ArrowSteppers, EditableDropDown } from "components/kit/controls/dropdown/editable";
export { SelectableDropdown } from "components/kit/controls/dropdown/selectable";
