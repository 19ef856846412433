import type { Time } from "api/ids";
import type { UnsupportedKind } from "app/import-export/importer/pptx/types";
import { entry } from "lib/config";
import type { DocumentId, FolderId, Uuid, WorkspaceId } from "model/types";

/** Of the last import; stays when the modal closes. */
export interface ImporterState {
  readonly status: "initial" | "processing" | "success" | "error" | "unsupported-file-type";
  /** There was no connection when it failed. */
  readonly offline?: boolean;
  readonly presentation?: {
    readonly documentId: DocumentId;
    readonly workspaceId: WorkspaceId;
    readonly folderId?: FolderId;
    readonly locationName: string;
  };
  /** How many elements are missing; pictures that could not be uploaded are among them. */
  readonly unsupported: { readonly [Kind in UnsupportedKind]?: number };
  /** For tracking. readAt: the file is converted. */
  readonly run?: { readonly id: Uuid; readonly startedAt: Time; readonly readAt?: Time; readonly finishedAt?: Time };
}

export const initialImporter: ImporterState = { status: "initial", unsupported: {} };

export const importHelpAddress = (): string => `${entry("base_web_url")}/help/powerpoint`;
