/*
 * Registers the store subscriptions through which templates are read. Gallery templates, the
 * workspace's own and the kept ones of others meet in one index by id, from which a single
 * template, and through it the current one, is looked up. A workspace template is put together
 * from its dashboard entry, its published record and the copy kept in the store.
 */
import "app/dashboard/subs";
import "app/templates/published";
import type { DashboardEntry } from "app/dashboard/core";
import { keyspaceObjects, objectsOfKind } from "app/documents/objects/core";
import { hasAllSlides, type ListedTemplate } from "app/templates/core";
import { t } from "app/templates/texts";
import { indexBy } from "lib/collections";
import { type Inputs, regSub } from "store/subs";

/**
 * One shared object, so a gallery that hasn't loaded gives the same reference on each run.
 */
const PENDING = { state: "pending" } as const;

regSub("templates/gallery", ({ select }) => select((db) => db.templates?.gallery) ?? PENDING);

/** Nothing for a draft. One that was just made here can be used before its record arrives. */
function ownTemplate({ select, read }: Inputs, entry: DashboardEntry): ListedTemplate | undefined {
  const { documentId } = entry;
  const record = read("templates/published", documentId);
  const kept = select((db) => db.templates?.kept?.[documentId]);
  if (!record && !kept) return undefined;
  // With a record, the kept copy counts only if both have one seqId: record 5 and copy 4 leave
  // just the fields set below. Without a record the copy is all there is.
  const isCurrent = !record || record.seqId === kept?.seqId;
  return {
    ...(isCurrent && kept?.template),
    id: documentId,
    documentId,
    name: entry.name.trim() || t("frame/untitled"),
    updatedAt: record?.publishedAt ?? kept?.template.updatedAt ?? 0,
    entry,
  };
}

regSub("templates/workspace", (inputs) =>
  inputs
    .read("dashboard/location-entries", "library")
    .flatMap((entry) => (entry.space === "workspace" && ownTemplate(inputs, entry)) || [])
    .toSorted((a, b) => b.updatedAt - a.updatedAt),
);

regSub("templates/all", ({ select, read }) => {
  const kept = Object.values(select((db) => db.templates?.kept) ?? {});
  // A kept copy with a seqId is left out here; it comes in through its workspace entry, if it has
  // one.
  const ofOthers = kept.flatMap(({ template, seqId }) => (seqId === undefined ? template : []));
  const listed = read("templates/gallery").data?.templates ?? [];
  return indexBy<ListedTemplate, string>([...listed, ...ofOthers, ...read("templates/workspace")], ({ id }) => id);
});

regSub("templates/template", ({ read }, templateId) => read("templates/all")[templateId]);

regSub("templates/categories", ({ read }, categoryKey) => {
  const gallery = read("templates/gallery").data;
  if (!gallery) return undefined;
  if (categoryKey === undefined) {
    const category = { categoryKey: "all", name: t("templates/all"), description: t("templates/all-description") };
    return [{ category, templates: gallery.templates.toSorted((a, b) => a.order - b.order) }];
  }
  // Templates follow the order of templateIds, and an id that the gallery lacks is dropped. An
  // unknown categoryKey gives an empty list, while undefined means that the gallery isn't there
  // yet.
  const byId = indexBy(gallery.templates, ({ id }) => id);
  return gallery.categories
    .filter((category) => category.categoryKey === categoryKey)
    .map(({ templateIds, ...category }) => ({ category, templates: templateIds.flatMap((id) => byId[id] ?? []) }));
});

regSub("templates/publishable", ({ select, read }) => {
  const documentId = read("document/current-id");
  if (!documentId || !read("document/template")) return false;
  const published = read("templates/published", documentId);
  const objects = select((db) => keyspaceObjects(db, ["workspace", db.workspaces.currentId ?? ""]));
  const record = objectsOfKind(objects, "document-record").find((one) => one.documentId === documentId);
  // Published at 7, a record at 7 gives false and one at 8 gives true. A missing record counts as
  // 0.
  return !published || (record?.seqId ?? 0) > published.seqId;
});

regSub("templates/current-template", ({ select, read }) => {
  // A chosen template goes before the one that the open document names.
  const id = select((db) => db.templates?.chosenId) ?? read("document/template-id");
  const template = read("templates/template", id ?? "");
  return template && hasAllSlides(template) ? template : undefined;
});

regSub("templates/creating", ({ select }) => select((db) => db.templates?.creating === true));
regSub("templates/publishing", ({ select }) => select((db) => db.templates?.publishing === true));
regSub("template-details/state", ({ select }) => select((db) => db.templates?.details));
regSub("template-picker/tab", ({ select }) => select((db) => db.templates?.pickerTab) ?? "gallery");
