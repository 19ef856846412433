/*
 * Works out whether sharing is on offer, whose name stands as the sharer (the current user's if
 * the entry names none), and whether analytics may show.
 */
import { regSub } from "store/subs";

regSub("share/available", ({ select }) => select((db) => db.session.user !== undefined && !db.page.publicMode));

regSub("share/sharer", ({ read }) => {
  const entry = read("dashboard/document-entry", read("document/current-id") ?? "");
  return entry?.sharedBy ?? read("user/current")?.name;
});

regSub(
  "presentation-analytics/available",
  ({ read }) => read("document/permissions").has("analytics:read") && !read("document/template"),
);
