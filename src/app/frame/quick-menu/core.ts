import type { FlagStatus } from "app/services/feature-flags/core";
import type { IconName } from "components/kit/icon/types";
import type { StyleEntity } from "model/types";
import type { AppEvent } from "store/registry";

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
  readonly type?: "workspace" | "folder" | "presentation" | "style";
  /** Sent in place of the command that the id names. */
  readonly event?: AppEvent;
  readonly keepOpen?: boolean;
  readonly shortcut?: string;
  /** Also found by this: "#3". */
  readonly searchAlias?: string;
  /** Verb and label together, as people type them. */
  readonly phrase?: string;
  /** The row shows the first that is there of this and the next four. */
  readonly style?: StyleEntity;
  readonly avatar?: { readonly name: string; readonly picture?: string; readonly color?: string };
  readonly iconName?: IconName;
  readonly emoji?: string;
  readonly iconText?: string;
  /** Of a feature flag. */
  readonly status?: FlagStatus;
  readonly beta?: boolean;
}

export interface QuickMenuList {
  readonly commands: readonly QuickMenuEntry[];
  /** Found by searching only. */
  readonly searchItems?: readonly QuickMenuEntry[];
  readonly placeholder?: string;
  readonly hint?: string;
}
