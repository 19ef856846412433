export type * from "app/documents/manager/types";
