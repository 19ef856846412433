export { applyTransaction, applyTransactions, plainDocument, SCHEMA_VERSION } from "model/entities/apply";
export { type CopyTarget, copyDocument, copyForInsert } from "model/entities/copy";
export { remapSlideLinks, slideLinks, stripSlideLinks } from "model/entities/links";
export { getInsertTargets, opKindForPosition } from "model/entities/lists";
export { entitiesOfKind, makeSlide, resolveDocument, slideIdsOf } from "model/entities/read";
export {
  buildTransaction,
  entityToOps,
  validateTransaction,
} from "model/entities/transactions";
