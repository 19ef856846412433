import type { EditorId, EntityId, TransactionMeta } from "app/entities/types";

export interface ChangeSummary {
  readonly editorId: EditorId;
  readonly entityIds: ReadonlySet<EntityId>;
  readonly meta: TransactionMeta;
}
