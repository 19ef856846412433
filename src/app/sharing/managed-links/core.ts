import type { ManagedLink, ManagedLinkForm } from "api/endpoints";
import { managedLinkUrl } from "api/rules/routes";
import { entry } from "lib/config";

export const urlOfLink = (link: Pick<ManagedLink, "name" | "slug">): string =>
  managedLinkUrl(entry("base_external_link_url"), link);

/** Only these are sent, so that what a colleague has changed meanwhile stays. */
export function changedFields(form: ManagedLinkForm, link: ManagedLink): Partial<ManagedLinkForm> {
  const fields = Object.keys(form) as (keyof ManagedLinkForm)[];
  const changed = fields.filter((field) => form[field] !== undefined && form[field] !== link[field]);
  return Object.fromEntries(changed.map((field) => [field, form[field]]));
}
