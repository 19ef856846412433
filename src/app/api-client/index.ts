export { fetchAllDocumentDetails, fetchDocumentSnapshot } from "app/api-client/documents";
export { accessErrorData, classifyError, type ErrorKind, errorBody, isTransient } from "app/api-client/errors";
export { createExportJob } from "app/api-client/export-job";
export { publicRequest, request } from "app/api-client/request";
