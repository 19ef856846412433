export { fetchDocumentSnapshot } from "app/services/api-client/documents";
export { accessErrorData, classifyError, type ErrorKind, errorBody, isTransient } from "app/services/api-client/errors";
export { createExportJob } from "app/services/api-client/export-job";
export { publicRequest, request } from "app/services/api-client/request";
