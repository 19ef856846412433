import type { FlagStatus } from "app/services/feature-flags/core";
import type { IconName } from "components/kit/icon/types";
import type { AppEvent } from "store/registry";
import type { Children } from "views";

/** A level: the root of a page, or what a command of the kind "sub-command" opens, such as "sub-command/assign". */
export type QuickMenuListId = "document" | "dashboard" | `sub-command/${string}`;

/** "kind/name", or the kind with an id. */
export type CommandId = string | readonly [kind: string, id: string];

export interface QuickMenuEntry {
  readonly id: CommandId;
  /** Verb before the label. */
  readonly action?: string;
  readonly label: string;
  /** At the right end of the row. */
  readonly type?: "workspace" | "folder" | "style";
  /** Sent in place of the command that the id names. */
  readonly event?: AppEvent;
  readonly keepOpen?: boolean;
  readonly shortcut?: string;
  /** Also found by this: "#3". */
  readonly searchAlias?: string;
  /** The first that is there of this and the next four. */
  readonly icon?: Children;
  readonly avatar?: string;
  readonly iconName?: IconName;
  readonly emoji?: string;
  /** Letters on `color`. */
  readonly iconText?: string;
  readonly color?: string;
  /** Room for a style's preview. */
  readonly wide?: boolean;
  /** Of a feature flag. */
  readonly status?: FlagStatus;
  readonly beta?: boolean;
}

export interface QuickMenuList {
  readonly commands: readonly QuickMenuEntry[];
  /** Found by searching only. */
  readonly searchItems?: readonly QuickMenuEntry[];
  readonly searchable?: boolean;
  readonly placeholder?: string;
  readonly hint?: string;
}

export { editorRootCommands } from "app/frame/quick-menu/editor-commands";
export { featureFlagList } from "app/frame/quick-menu/flags";
