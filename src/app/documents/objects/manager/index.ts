export type * from "app/documents/objects/manager/types";
