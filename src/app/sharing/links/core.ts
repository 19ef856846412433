/** In the order of the side bar. "external": public link and managed links. */
export type ShareTab = "invite" | "external" | "embed" | "pdf-export" | "ppt-export" | "publish-to-platform";

export interface ShareDialogState {
  readonly tab: ShareTab;
  /** Opened to invite somebody: no side bar and no footer; the share button then opens the whole dialog. */
  readonly inviteOnly: boolean;
  readonly sending: boolean;
  /** Said under the invite field. */
  readonly error?: ShareError;
}

/** `emails`: those refused. */
export type ShareError =
  | {
      readonly type: "fetch-failed" | "create-failed" | "invitations-failed" | "set-privilege-failed" | "revoke-failed";
    }
  | { readonly type: "some-invitations-failed"; readonly emails: readonly string[] };
