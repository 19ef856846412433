import type { ShareLink } from "api/endpoints";
import { t } from "app/sharing/texts";
import { bareAddress, domain } from "lib/text/email";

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

export function errorText(error: ShareError): string {
  return error.type === "some-invitations-failed"
    ? t("error/some-invitations-failed", { emails: error.emails.join(", ") })
    : t(`error/${error.type}`);
}

/** Why the text can't become one more invitee. */
export function obstacleTo(
  text: string,
  known: { readonly own?: string; readonly added: readonly string[]; readonly links: readonly ShareLink[] },
): "own-email" | "already-added" | "has-access" | "unfinished" | undefined {
  const address = cleanAddress(text);
  const isIt = (other: string | undefined) => other?.toLowerCase() === address;
  if (isIt(known.own)) return "own-email";
  if (known.added.some(isIt)) return "already-added";
  if (known.links.some((link) => isIt(link.userEmail) || isIt(link.shareeEmail))) return "has-access";
  return address.endsWith(".") ? "unfinished" : undefined;
}

export const cleanAddress = (text: string): string => bareAddress(text.replaceAll(",", "").trim()).toLowerCase();

/** A member sees all of the workspace, so it is asked before one is made of somebody who may not join by their address. */
export function strangersAmong(
  emails: readonly string[],
  workspace: { readonly members: readonly { readonly email: string }[]; readonly domains: readonly string[] },
): readonly string[] {
  return emails.filter(
    (email) =>
      !workspace.members.some((member) => member.email === email) && !workspace.domains.includes(domain(email)),
  );
}
