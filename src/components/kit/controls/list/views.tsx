export { filterItems } from "components/kit/controls/list/core";
export { List, type ListProps } from "components/kit/controls/list/list";
export { SearchableSelect, Select } from "components/kit/controls/list/select";
