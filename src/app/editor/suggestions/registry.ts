import type { Comment } from "api/objects";
import type { NewDocument } from "app/documents/opening";
import type { RecordedRun, SuggestionState } from "app/editor/suggestions/core";
import type { DocumentId, EditorId, FolderId, SlideId, Transaction } from "model/types";
import type { SuggestionDelivery } from "slide-design/layout-suggestions/manager";
import type { StageTrace } from "slide-design/layout-suggestions/types";

declare module "store/registry" {
  interface Events {
    /** From a run of the strip's manager: ideas and stage times are stored. */
    "suggestions/received": [delivery: SuggestionDelivery, trace: StageTrace];
    /** The old ideas stay, "applied" goes. */
    "suggestions/failed": [slideId: SlideId, templateId: DocumentId];
    /** Only tracked, like the next two. */
    "suggestions/opened": [templateId: DocumentId];
    "suggestions/closed": [templateId: DocumentId];
    "suggestions/previewed": [templateId: DocumentId];
  }

  interface Effects {
    /** Runs openForFeedback. */
    "suggestions/append-feedback": {
      readonly documentId: DocumentId;
      readonly editorId: EditorId;
      readonly transaction: Transaction;
      readonly comment: Comment;
    };
    /** Runs createFeedbackDocument. */
    "suggestions/create-feedback-document": { readonly document: NewDocument; readonly comment: Comment };
  }

  interface Subs {
    /** Of the current slide and template. */
    "suggestions/current": [[], SuggestionState | undefined];
    "suggestions/runs": [[], readonly RecordedRun[]];
    /** Folder "mim" of the workspace "Ostrel"; nothing: no feedback button. */
    "suggestions/feedback-folder-id": [[], FolderId | undefined];
  }

  interface Popovers {
    /** The strip. While it is open the canvas has the class "slide-suggestions", and the slide's own bar hides. */
    suggestions: {};
  }

  interface Modals {
    "suggestions/feedback": {};
  }
}
