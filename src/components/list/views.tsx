export { filterItems } from "components/list/core";
export { List, type ListProps } from "components/list/list";
export { SearchableSelect, Select } from "components/list/select";
