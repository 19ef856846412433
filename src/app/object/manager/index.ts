export type * from "app/object/manager/types";
