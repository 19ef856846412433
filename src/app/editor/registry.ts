import type { DocumentMeta } from "api/endpoints";
import type { ObjectId } from "api/ids";
import type { EmbedMetadata } from "api/media";
import type { CellKey } from "app/data/table/keys";
import type { UseTemplate } from "app/documents/actions/fx";
import type { HistoryContext } from "app/documents/undo/types";
import type { Gesture, Modifiers, Pointer } from "app/editor/canvas/interaction";
import type { Axis, GuideLine } from "app/editor/canvas/snapping";
import type { PasteInfo } from "app/editor/clipboard";
import type { Selection } from "app/editor/db";
import type { PlacementArea } from "app/editor/operations/arrange";
import type { BlockAttributes, Layout } from "app/editor/operations/attributes";
import type { GroupingContext } from "app/editor/operations/core";
import type { InsertOptions, MediaItem, MediaTarget } from "app/editor/operations/media";
import type { OptionPanelId } from "app/editor/option-panels/core";
import type { Properties } from "app/services/analytics/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { RouteState } from "lib/router";
import type { TableBorder, TableMeasures, TableSize } from "model/table/core";
import type { SlideBackground } from "model/theme/core";
import type {
  Block,
  BlockId,
  BlockType,
  CellAddress,
  CellStyle,
  ClipEntity,
  ClipId,
  DocumentId,
  EdgeRect,
  EditorId,
  Entity,
  EntityId,
  EntityMap,
  FocalPoint,
  FolderId,
  GroupId,
  ImageBlock,
  Op,
  RichTextHtml,
  SlideId,
  SlideStatus,
  TableBlock,
  Transaction,
  WorkspaceId,
} from "model/types";
import type { Suggestion } from "slide-design/layout-suggestions/types";

declare module "store/registry" {
  interface Events {
    // Gestures on the canvas

    /** A drag has begun, or a slider is held. Remembers the selection for undo. */
    "interaction/start": [gesture: Gesture, press: Pointer];
    /** Previews the result so far, with its guides. */
    "interaction/update": [pointer: Pointer];
    /** A key went down or up while the pointer rests. */
    "interaction/set-modifiers": [modifiers: Modifiers];
    /** Stores the preview as one edit. */
    "interaction/end": [pointer?: Pointer];
    /** Ends gesture and mode and stores nothing; harmless when nothing runs. */
    "interaction/cancel": [];
    /** Takes back one thing: gesture, mode, preview, editing, cells, selection. */
    "editor/escape": [];
    /** The next click on the slide places a block of this type. */
    "interaction/insert-on-click": [type: BlockType];
    /** A click that met only the slide: places what waits to be placed, else clears the selection. Point in fractions. */
    "canvas/click": [point: { readonly x: number; readonly y: number }, modifiers: Modifiers];
    /** Also once at the start. */
    "editor/canvas-resized": [width: number, height: number];
    /** The rotater may move to the side that is lowest now. */
    "editor/rotater-settled": [];

    // Selection

    /** Keys not given become empty. */
    "editor/select": [selection: Partial<Selection>];
    "editor/clear-selection": [];
    /** What can be moved on the slide: neither what is locked nor its background. */
    "editor/select-all": [];
    "editor/block-pointer-down": [
      id: BlockId,
      modifiers: Modifiers,
      options?: { readonly locked?: boolean; readonly editable?: boolean },
    ];
    /** `covered`: the text to open in its place, whose words lie under the pointer. */
    "editor/block-pointer-up": [id: BlockId, modifiers: Modifiers, covered?: BlockId];
    "editor/group-pointer-down": [id: GroupId, modifiers: Modifiers, options: { readonly locked: boolean }];
    "editor/group-pointer-up": [id: GroupId, modifiers: Modifiers];
    /** The pointer is over a block or its link button; nothing: it left. */
    "editor/hover-image": [id?: BlockId];
    /** A row of the layers list is under the pointer. */
    "layers/highlight": [id?: EntityId];

    // Editing what a block holds

    /** Writes in a text or shape, crops an image, lets an embed take the pointer. `text` is typed at once. */
    "editor/edit-block": [id: BlockId, options?: TrackingDetails & { readonly text?: string }];
    /** The block stays selected, a table with its cells. */
    "editor/stop-editing": [tracking?: TrackingDetails];
    /** A key that came before the text editor was there, for the editor to take. */
    "editor/text-key-down": [id: BlockId, event: KeyboardEvent];
    "editor/early-words-taken": [id: BlockId];

    // Attributes of blocks

    /** Shows the blocks with these attributes and stores nothing. */
    "editor/preview-attributes": [ids: readonly BlockId[], attributes: BlockAttributes];
    /** Stores them on every block as one edit, with all that belongs together. But for typed words there is no other event for an attribute. */
    "editor/set-attributes": [ids: readonly BlockId[], attributes: BlockAttributes, tracking?: TrackingDetails];
    /** Each from the size that it has. */
    "editor/step-font-size": [ids: readonly BlockId[], direction: 1 | -1, tracking?: TrackingDetails];
    /** Of a text that takes the room which it had: nothing is measured, since that would cost more than the key. */
    "editor/set-words": [id: BlockId, body: RichTextHtml | undefined];
    /** Several people have written in them at once, and each left the room that their own words need. */
    "editor/refit-texts": [ids: readonly EntityId[]];
    /** Before it shows. `overtaken`: the own changes that the backend has put behind others'. */
    "editor/others-changed": [entities: EntityMap, overtaken: readonly Op[], others: readonly Transaction[]];
    /** After that. */
    "editor/overtaken": [changes: readonly Op[]];
    /** All own changes have met the others', and show as everybody sees them. */
    "editor/settled": [];
    "editor/preview-layout": [ids: readonly (BlockId | GroupId)[], layout: Layout];
    "editor/set-layout": [ids: readonly (BlockId | GroupId)[], layout: Layout, tracking?: TrackingDetails];
    /** The choice was given up, or the pointer left what previewed: what is stored shows again. */
    "editor/end-preview": [];
    /** The opposite of what the first one has; for whole texts, or the selected cells. */
    "editor/toggle-text-format": [
      format: "bold" | "italic" | "underline" | "line-through" | "uppercase",
      tracking?: TrackingDetails,
    ];
    /** Measures each shape and stores its own scale, or takes it away. */
    "editor/set-text-fit": [ids: readonly BlockId[], on: boolean];
    /** The frame takes the image's own ratio, and nothing is cropped. */
    "editor/reset-proportions": [ids: readonly BlockId[]];
    /** Each about its own middle. */
    "editor/flip": [axis: Axis, ids: readonly (BlockId | GroupId)[]];

    // Arranging the selection

    "arrange/align": [side: GuideLine, tracking?: TrackingDetails];
    "arrange/distribute": [axis: Axis, tracking?: TrackingDetails];
    "arrange/bring-to-front": [tracking?: TrackingDetails];
    "arrange/bring-forward": [tracking?: TrackingDetails];
    "arrange/send-backward": [tracking?: TrackingDetails];
    "arrange/send-to-back": [tracking?: TrackingDetails];
    "editor/place-in-area": [ids: readonly BlockId[], area: PlacementArea];
    /** A table: even columns and rows, of the selected cells or all. */
    "editor/tidy": [tracking?: TrackingDetails];
    /** Until "editor/end-preview". */
    "editor/preview-tidy": [];
    /** An arrow key: previews at once, stored when the keys have rested for 500 ms. */
    "editor/nudge": [direction: "up" | "down" | "left" | "right", large: boolean];
    /** With the nearest block on that side. */
    "swap/with-neighbour": [direction: "up" | "down" | "left" | "right"];
    /** An outline has reached its new place. */
    "swap/animation-ended": [id: EntityId];
    /** Says why when it can't. */
    "editor/group": [tracking?: TrackingDetails];
    "editor/ungroup": [tracking?: TrackingDetails];
    /** The grouping itself, once checked. */
    "editor/group-selection": [context: GroupingContext, tracking?: TrackingDetails];
    "editor/command-refused": [
      alert: { readonly type: keyof Alerts; readonly timeout: number; readonly blockType?: BlockType },
      properties: Properties,
    ];
    "editor/lock-position": [tracking?: TrackingDetails];
    "editor/unlock-position": [tracking?: TrackingDetails];

    // Clipboard. These act on cells when cells are selected, and on slides when no block is.

    /** Handled inside the key press, as the clipboard wants it; so is cutting. */
    "editor/copy-selection": [tracking?: TrackingDetails];
    "editor/cut-selection": [tracking?: TrackingDetails];
    /** From menus; the keys bring a paste event. */
    "editor/paste": [];
    "editor/duplicate-selection": [tracking?: TrackingDetails];
    "editor/delete-selection": [tracking?: TrackingDetails];
    /** Sends the event that the rules choose, one of those below or the chart importer's. */
    "clipboard/paste": [paste: PasteInfo];
    "paste/image-files": [files: readonly File[]];
    /** An address, or the markup of a vector image. */
    "paste/image-at": [source: string, frame: EdgeRect];
    /** Plain, unless said otherwise. */
    "paste/text": [text: string, format?: "html"];
    /** As a text of its own. */
    "paste/rich-text": [body: RichTextHtml];
    /** In the slide's theme, beside the selection. */
    "paste/entities": [entities: readonly Entity[]];
    "paste/replace-image": [copied: ImageBlock, selected: BlockId];
    /** After the current slide. */
    "paste/slides": [entities: readonly Entity[]];

    // Inserting

    /** Without a frame the type decides size and place. Selects it. */
    "editor/insert-block": [
      block: Pick<Block, "type"> & Partial<Pick<Block, "frame" | "rotation">> & BlockAttributes,
      tracking?: TrackingDetails,
    ];
    "editor/insert-table": [size: TableSize];
    /** Shows it while its page is asked for title and ratio. */
    "editor/insert-embed": [embed: { readonly url: string }];
    "editor/embed-resolved": [ids: readonly BlockId[], metadata: EmbedMetadata];
    "editor/embed-failed": [ids: readonly BlockId[]];
    /** For an embed that lacks them; once for each block and address. */
    "embed/fetch-link-metadata": [ids: readonly BlockId[], url: string];
    "embed/open-popover": [tracking?: TrackingDetails];
    "editor/insert-image": [
      image: {
        readonly url: string;
        readonly aspectRatio: number;
        readonly frame?: EdgeRect;
        /** "free-room": the frame gives the size only. */
        readonly place?: InsertOptions["place"];
        readonly id?: BlockId;
        readonly sourceMeta?: ImageBlock["sourceMeta"];
        readonly lockProportions?: boolean;
        readonly focalPoint?: FocalPoint;
        readonly sourceAssetId?: ImageBlock["sourceAssetId"];
        /** The one shown when the event arrives, unless given. */
        readonly slideId?: SlideId;
        /** In place of the slide's background. */
        readonly background?: boolean;
        /** It had to be fetched or stored first. */
        readonly late?: boolean;
      },
    ];
    /** By its id in the library, which knows the rest. */
    "editor/insert-library-video": [
      video: {
        readonly assetId: ObjectId;
        readonly slideId?: SlideId;
        readonly frame?: EdgeRect;
        readonly background?: boolean;
      },
    ];
    /** As popover to insert, else as modal for the selected blocks. */
    "media-picker/open": [
      purpose: "insert" | "replace-media" | "add-background" | "replace-background",
      tracking?: TrackingDetails,
    ];
    /** Puts the medium where it is to go and closes the picker. */
    "media/pick": [item: MediaItem, target?: MediaTarget];
    /** Chosen on this device. */
    "media/upload-files": [
      files: readonly File[],
      target?: MediaTarget & { readonly frame?: EdgeRect; readonly slideId?: SlideId },
    ];
    /** Into blocks that are there: frames stay, crops start anew. */
    "editor/set-image": [
      ids: readonly BlockId[],
      image: Pick<ImageBlock, "url" | "imageRatio" | "focalPoint" | "sourceAssetId" | "sourceMeta">,
    ];
    /** The same with a file or an address that must be stored first. */
    "editor/replace-image": [ids: readonly BlockId[], source: File | string, tracking?: TrackingDetails];
    "sticker-picker/open-replace": [tracking?: TrackingDetails];
    /** An image that a drag points at; `held`: long enough to show that a drop replaces it. */
    "editor/set-media-drop-target": [id?: BlockId, held?: boolean];
    /** Every drag over the window that ends in a drop. */
    "editor/drag-ended": [];
    /** In place of the one it has. */
    "editor/set-background-image": [id: BlockId, tracking?: TrackingDetails];
    /** It is a block again, where it was. */
    "editor/unset-background-image": [tracking?: TrackingDetails];
    "editor/delete-background-image": [tracking?: TrackingDetails];

    // Tables. Events without an id mean the selected table.

    "table/cell-click": [id: BlockId, cell: CellAddress, toggle: boolean, extend: boolean];
    "table/cell-key-down": [id: BlockId, key: CellKey];
    "table/cell-pointer-down": [id: BlockId, cell: CellAddress, modifiers: Modifiers];
    /** Selects from the pressed cell to this one. */
    "table/drag-select-cell": [id: BlockId, cell: CellAddress];
    "table/end-drag-select": [id: BlockId];
    /** Ends of a range that Shift goes on from. */
    "table/select-cells": [
      id: BlockId,
      cells: readonly CellAddress[],
      range?: { readonly anchor?: CellAddress; readonly focus?: CellAddress },
    ];
    /** `text` is typed in place of what is there. */
    "table/edit-cell": [id: BlockId, cell: CellAddress, text?: string];
    /** `seen`: the cells as they stood when `cell` was its address. A row or column that is gone comes back for it. */
    "table/save-cell": [id: BlockId, cell: CellAddress, html: RichTextHtml, seen: TableBlock];
    /** While writing. Behind the last cell a row is added. */
    "table/edit-neighbour": [direction: "next" | "previous"];
    "table/clear-cells": [];
    "table/copy-cells": [options?: { readonly cut: boolean }];
    /** From the first selected cell on; text is read as rows of a spreadsheet. */
    "table/paste-cells": [content: TableBlock | string];
    "table/toggle-format": [format: "bold" | "italic" | "underline" | "line-through"];
    /** The selected rows or columns. */
    "table/move": [axis: "row" | "column", by: 1 | -1];
    /** Of the selected cells. A whole table has attributes of its own. */
    "table/preview-cell-style": [id: BlockId, style: CellStyle];
    "table/set-cell-style": [id: BlockId, style: CellStyle];
    /** Each cell from the size that it has. */
    "table/step-font-size": [id: BlockId, direction: 1 | -1];
    /** Takes all styles of the selected cells away. */
    "table/reset-cell-style": [id: BlockId];
    /** Without an index as many as are selected, after them. */
    "table/insert": [axis: "row" | "column", index?: number];
    /** Without an index the selected ones; one always stays. */
    "table/delete": [axis: "row" | "column", index?: number];
    /** Adds or deletes at the end. */
    "table/set-count": [axis: "row" | "column", count: number];
    /** The border under the pointer; nothing: it left. */
    "table/highlight-border": [border?: TableBorder];
    /** As the canvas has drawn it. */
    "table/measured": [id: BlockId, measures: TableMeasures];
    /** As "editor/tell-losses", of what was written in a row or column that is gone. */
    "table/tell-losses": [next: EntityMap, changes: readonly Op[]];
    /** `overtaken`: as in "data-workbench/overtaken". */
    "table/others-changed": [next: EntityMap, overtaken: readonly Op[]];
    /** The cell that was written in has gone, and no new words were in it. */
    "table/cell-gone": [id: BlockId];
    /** The table is to take the keyboard, or has taken it. */
    "table/request-focus": [wanted: boolean];

    // Slides. Where ids may be missing: the selected slides, else the current one.

    /** Shows it in the editor. */
    "editor/go-to-slide": [slideId: SlideId];
    "slides/select": [slideIds: ReadonlySet<SlideId>];
    /** To the slide before or after the current one. */
    "editor/step-slide": [direction: "first" | "previous" | "next" | "last"];
    /** With Shift and an arrow key. */
    "slides/extend-selection": [direction: "up" | "down"];
    /** The slide list brings it into view. */
    "slides/scroll-to": [slideId: SlideId | undefined];
    /** Another may have been asked for meanwhile. */
    "slides/scrolled-to": [slideId: SlideId];
    /** An empty one after the current slide. */
    "editor/add-slide": [tracking?: TrackingDetails];
    /** So that they stand before what is now at the index. */
    "slides/move": [slideIds: readonly SlideId[], index: number];
    /** Asks first when others link to them. */
    "slides/delete": [slideIds: readonly SlideId[], options?: TrackingDetails & { readonly afterDelete?: AppEvent }];
    "slides/delete-confirmed": [
      slideIds: readonly SlideId[],
      options?: TrackingDetails & { readonly afterDelete?: AppEvent },
    ];
    "slides/duplicate": [slideIds: readonly SlideId[], tracking?: TrackingDetails];
    /** Dispatched synchronously, and so is cutting. */
    "slides/copy": [slideIds: readonly SlideId[], tracking?: TrackingDetails];
    "slides/cut": [slideIds: readonly SlideId[], tracking?: TrackingDetails];
    "slides/copy-link": [slideId: SlideId];
    "slides/set-status": [status: SlideStatus, slideIds?: readonly SlideId[]];
    "slides/set-assignee": [assignee: EditorId | undefined, slideIds?: readonly SlideId[]];
    "slides/set-skipped": [skipped: boolean, slideIds?: readonly SlideId[], tracking?: TrackingDetails];
    "slides/set-number-shown": [shown: boolean, slideIds?: readonly SlideId[]];
    "slides/preview-background": [slideIds: readonly SlideId[], background: SlideBackground];
    /** Nothing: the theme's. */
    "slides/set-background": [slideIds: readonly SlideId[], background?: SlideBackground];
    /** Stores a recording and gives it to these slides. */
    "clip/save-take": [clip: ClipEntity, slideIds: ReadonlySet<SlideId>];
    /** Nothing: the slide shows none. */
    "clip/select-clip": [slideId: SlideId, clip?: ClipId];
    /** From all slides. */
    "clip/delete-clip": [clip: ClipId];
    /** The slide's clip and its clip block. */
    "clip/remove-slide-clip": [slideId: SlideId];
    "clip/close-studio": [tracking?: TrackingDetails];
    "clip/set-studio-notice": [shown: boolean];

    // The open document, as its page announces it

    /** Forgets what belonged to the one before: gestures, previews, open panels. */
    "document/set-current": [id?: DocumentId];
    "document/set-meta": [id: DocumentId, meta: DocumentMeta | undefined];
    /** Read without a log-in. */
    "document/set-public-mode": [on: boolean];
    /** Only the state, for the page that has the address already. */
    "slide/set-current": [slideId: SlideId];
    /** The way the person reached it. */
    "location/set": [
      flags: {
        readonly guest: boolean;
        readonly sharedSpace: boolean;
        readonly sharedFolder: boolean;
        readonly privateSpace: boolean;
      },
    ];
    /** Ends gestures and editing; what was typed is stored. */
    "editor/leave": [];
    "document/leave": [];
    /** Undo and redo bring back what was selected. */
    "editor/restore-context": [context: HistoryContext];
    "document/create-from-template": [request: UseTemplate];
    "documents/open": [
      document: TrackingDetails & {
        readonly documentId: DocumentId;
        readonly workspaceId?: WorkspaceId;
        readonly slideId?: SlideId;
        readonly commentId?: ObjectId;
        readonly isNew?: boolean;
      },
    ];
    "pptx/export": [tracking?: TrackingDetails];
    /** The slide keeps its id, so links to it stay. */
    "suggestions/apply-layout": [suggestion: Suggestion & { readonly templateId: DocumentId }];
    "suggestions/send-feedback": [
      feedback: {
        readonly folderId: FolderId;
        readonly template: { readonly id: DocumentId; readonly name: string };
        readonly comment?: RichTextHtml;
      },
    ];
    /** Says so when the slide is gone. */
    "links/open-slide-link": [slideId: SlideId, blockId?: BlockId];
    /** Only tracked: the browser follows. */
    "links/link-clicked": [url: string];

    /** After each navigation: closes the command palette, tracks opening and closing of a presentation. */
    "router/route-changed": [route: RouteState];
    /** Starts each outside service once, when configuration and flags want it. */
    "analytics/start-integrations": [];

    // Panels beside the canvas

    /** One at a time; closes it when it is open. */
    "option-panels/toggle": [panel: OptionPanelId, context?: { readonly source: string }];
    /** Nothing: none. */
    "option-panels/open": [panel?: OptionPanelId];
    "design-panel/set-open": [section: "size-and-position" | "more-text-options", open: boolean];
  }

  interface Effects {
    /** Tells the source of a picture that it is used. */
    "media/report-use": { readonly mediaSource: MediaItem["mediaSource"]; readonly reportValue: string };
    /** Runs detectFocalPoint, then the event. So a picture comes into a frame of another shape, by "editor/set-image" or "editor/insert-image". */
    "image/detect-focal-point": {
      readonly url: string;
      readonly frame: EdgeRect;
      readonly event: (focalPoint: FocalPoint) => AppEvent;
    };
    /** From the button that a new block or slide was inserted with: Enter, Space and Delete are for that now. */
    "editor/take-keys": "block" | "slide";
  }
}
