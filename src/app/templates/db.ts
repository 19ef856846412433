import type { Template, TemplateCategory } from "api/endpoints";
import type { SeqId } from "api/ids";
import type { AppState } from "app/state";
import type { LoadedTemplate, TemplateDetailsState } from "app/templates/core";
import type { RemoteDataEntry } from "lib/remote-data";
import type { Route } from "lib/router";
import type { DocumentId } from "model/types";

export interface Gallery {
  readonly templates: readonly Template[];
  readonly categories: readonly TemplateCategory[];
}

export interface KeptTemplate {
  readonly template: LoadedTemplate;
  /** Of a template of the open workspace: the published version that these slides are. */
  readonly seqId?: SeqId;
}

interface TemplatesState {
  /** Absent: not asked for yet. */
  readonly gallery?: RemoteDataEntry<Gallery>;
  readonly kept?: Readonly<Record<DocumentId, KeptTemplate>>;
  readonly creating?: boolean;
  readonly publishing?: boolean;
  readonly details?: TemplateDetailsState;
  /** Absent: the gallery. */
  readonly pickerTab?: "workspace" | "gallery";
  /** The page that the picker was opened from. */
  readonly before?: Route;
  /** For the layout suggestions. */
  readonly chosenId?: DocumentId;
}

declare module "app/state" {
  interface AppState {
    readonly templates?: TemplatesState;
  }
}

export function withTemplates(db: AppState, changes: TemplatesState): AppState {
  return { ...db, templates: { ...db.templates, ...changes } };
}
