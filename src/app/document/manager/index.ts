export type * from "app/document/manager/types";
