export { applyTransaction, applyTransactions, plainDocument, SCHEMA_VERSION } from "model/entities/apply";
export { copyDocument, copyForInsert } from "model/entities/copy";
export { remapSlideLinks, slideLinks, stripSlideLinks } from "model/entities/links";
export { getInsertTargets } from "model/entities/lists";
export { entitiesOfKind, makeSlide, resolveDocument, slideIdsOf } from "model/entities/read";
export { buildTransaction, entityToOps } from "model/entities/transactions";
