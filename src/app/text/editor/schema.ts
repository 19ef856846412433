export type ListType = "bullet_list" | "ordered_list" | "checked_list" | "unchecked_list";
