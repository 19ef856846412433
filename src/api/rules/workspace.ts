import type { EditorRole } from "api/objects";

/** Things of the workspace; templates; invitations and guests; people and settings; the workspace itself. */
export type WorkspaceRight =
  "edit" | "manage-templates" | "manage-invitations" | "manage-workspace" | "delete-workspace";

/** Asked by the backend and by views; guests have no role. `own`: this person made it. */
export function hasRight(role: EditorRole | undefined, right: WorkspaceRight, own = false): boolean {
  switch (right) {
    case "edit":
      return role !== undefined;
    case "manage-templates":
    case "manage-invitations":
      return role !== undefined && (own || role !== "member");
    case "manage-workspace":
      return role === "owner" || role === "admin";
    case "delete-workspace":
      return role === "owner";
  }
}

/** Roles that the actor may give the target; none to the owner. */
export function assignableRoles(actor: EditorRole, target: EditorRole): readonly EditorRole[] {
  if (target === "owner" || !hasRight(actor, "manage-workspace")) return [];
  return actor === "owner" ? ["owner", "admin", "member"] : ["admin", "member"];
}

/** These have a domain in many countries: "yahoo.fr", "hotmail.co.uk". */
const WORLDWIDE_PROVIDERS = /^(aol|gmx|hotmail|live|outlook|yahoo|yandex)\.(com|net|(com?\.)?[a-z]{2})$/;

const PROVIDER_DOMAINS = new Set([
  ...["gmail.com", "googlemail.com", "icloud.com", "mac.com", "me.com", "msn.com", "ymail.com", "zoho.com"],
  ...["fastmail.com", "hey.com", "mail.com", "mailbox.org", "pm.me", "proton.me", "protonmail.com", "tutanota.com"],
  ...["126.com", "163.com", "comcast.net", "free.fr", "libero.it", "mail.ru", "naver.com", "orange.fr", "posteo.de"],
  ...["qq.com", "t-online.de", "web.de"],
]);

/** Of a mail provider, so it tells nothing about a company. */
export function isPublicEmailDomain(domain: string): boolean {
  const name = domain.toLowerCase();
  return PROVIDER_DOMAINS.has(name) || WORLDWIDE_PROVIDERS.test(name);
}

/** Of people and workspaces. White text stands on each with enough contrast. */
const COLORS = ["#0B7A75", "#C0501B", "#8A3FB5", "#2E7D32", "#B8336A", "#9A6700", "#00748C", "#B3392F"] as const;

export function colorAt(index: number): string {
  return COLORS[index % COLORS.length] ?? COLORS[0];
}

/** Follows from the name, so that the form shows it before the workspace exists. */
export function workspaceColor(name: string): string {
  return colorAt(name.trim().codePointAt(0) ?? 0);
}
