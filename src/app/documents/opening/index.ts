export { createDocument } from "app/documents/opening/create";
export { fetchDocumentEntities, openDocumentManager, openDocumentSnapshot } from "app/documents/opening/open";
export type * from "app/documents/opening/types";
