import type { MediaTarget } from "app/editor/operations/media";
import type { ShapeGroup } from "app/editor/shape-picker/core";
import type { CommandId, QuickMenuEntry, QuickMenuList, QuickMenuListId } from "app/frame/quick-menu/core";
import type { MediaDrag } from "app/media/drag/core";
import type { TrackingDetails } from "app/services/analytics/tracking";
import type { TableSize } from "model/table/core";
import type { BlockId, SlideId } from "model/types";

declare module "store/registry" {
  interface Events {
    /** `slides`: what the lists for assigning and styles act on. */
    "quick-menu/open": [
      path: readonly QuickMenuListId[],
      details?: TrackingDetails & { readonly slides?: readonly SlideId[] },
    ];
    /** Closes it when it is open. */
    "quick-menu/toggle": [path: readonly QuickMenuListId[]];
    /** One level down. */
    "quick-menu/push": [list: QuickMenuListId];
    /** One level up; from the first it closes. */
    "quick-menu/back": [];
    /** `command`: the one that closed it. */
    "quick-menu/close": [details?: TrackingDetails & { readonly key?: string; readonly command?: CommandId }];
    "quick-menu/set-query": [query: string];
    "quick-menu/run": [entry: QuickMenuEntry];
    "quick-menu/close-first-use-hint": [];
    /** At the title bar's button. */
    "quick-menu/dismiss-hint": [];

    "shape-picker/select-group": [group: ShapeGroup];
    "sticker-picker/select-group": [category: string];
    "table-size-picker/hover": [size: TableSize];
    "table-size-picker/reset": [];
    /** Key of embedProviders. */
    "embed-popover/select-category": [provider: string];
    /** Asks support for one that is missing. */
    "embed-popover/request-provider": [];
    /** Says that it can't be used. */
    "color-picker/eye-dropper-failed": [error: unknown];
    /** Kept here because a transfer can be forged; "editor/drag-ended" forgets it. */
    "media-drag/start": [drag: MediaDrag];
  }

  interface Subs {
    "quick-menu/path": [[], readonly QuickMenuListId[]];
    /** Of the last level. */
    "quick-menu/list": [[], QuickMenuList];
    /** What its commands act on; none outside the editor. */
    "quick-menu/slide-ids": [[], readonly SlideId[]];
    "quick-menu/query": [[], string];
    "quick-menu/first-use": [[], boolean];
    "quick-menu/show-hint": [[], boolean];
    "shape-picker/group": [[], ShapeGroup];
    "sticker-picker/group": [[], string];
    "table-size-picker/size": [[], TableSize | undefined];
    "embed-popover/category": [[], string];
    "media-drag/current": [[], MediaDrag | undefined];
  }

  interface Modals {
    /** The command palette. */
    commands: {};
    /** To replace media, and for backgrounds. */
    "media-picker": MediaTarget;
    /** To replace stickers. */
    "sticker-picker": { readonly blockIds: readonly BlockId[] };
  }

  interface Popovers {
    "title-bar/presentation-menu": {};
    "title-bar/share": {};
    "title-bar/present-menu": {};
    "title-bar/outline": {};
    "title-bar/text-popover": {};
    "title-bar/image-popover": {};
    "title-bar/shape-popover": {};
    "title-bar/sticker-popover": {};
    "title-bar/chart-popover": {};
    "title-bar/table-popover": {};
    "title-bar/embed-popover": {};
    /** The free choice of a colour, inside a colour picker. */
    "color-picker/editor": {};
    /** By the picker's id. */
    [picker: `color-picker:${string}`]: {};
    [range: `color-range/${string}`]: {};
  }
}
