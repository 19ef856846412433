export { applyTransaction, applyTransactions, plainDocument, SCHEMA_VERSION } from "app/entities/apply";
export { type CopyTarget, copyDocument, copyForInsert } from "app/entities/copy";
export { recordHistory, shiftHistory, undoTransaction } from "app/entities/history";
export { remapSlideLinks, slideLinks, stripSlideLinks } from "app/entities/links";
export { getInsertTargets, opKindForPosition } from "app/entities/lists";
export { entitiesOfKind, entityById, makeSlide, resolveDocument, slideIdsOf } from "app/entities/read";
export {
  buildTransaction,
  type ChangeSummary,
  entityToOps,
  makeTransaction,
  summariseTransaction,
  validateTransaction,
  withTransaction,
} from "app/entities/transactions";
export { type Copies, type EntityTree, flattenEntities, pullEntity, reassignIds } from "app/entities/trees";
