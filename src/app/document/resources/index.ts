export { createDocument } from "app/document/resources/create";
export { fetchDocumentEntities, openDocumentManager, openDocumentSnapshot } from "app/document/resources/open";
export type * from "app/document/resources/types";
