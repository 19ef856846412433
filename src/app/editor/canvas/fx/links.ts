/*
 * Answers clicks on links and asks for the metadata of embeds. A link to a slide that is gone
 * raises an alert instead, and askedEmbeds in the editor state remembers each request.
 */
import { editorState, updateEditor } from "app/editor/db";
import { regEventFx } from "store/events";

regEventFx("links/open-slide-link", ({ read }, slideId, blockId) =>
  read("document/slide-ids").includes(slideId)
    ? {
        dispatch: ["editor/go-to-slide", slideId],
        "analytics/track": ["links/slide-link-clicked", { slideId, blockId }],
      }
    : { dispatch: ["alerts/show", { type: "slide-not-found", timeout: 4000 }] },
);

// Where it leads is the person's own business.
regEventFx("links/link-clicked", (_, url) => ({
  "analytics/track": ["links/link-clicked", { kind: /^https?:/.test(url) ? "url" : "contact" }],
}));

regEventFx("embed/fetch-link-metadata", ({ db }, ids, url) => {
  const asked = editorState(db)?.askedEmbeds ?? [];
  // The key joins block and address, so a block asks again only once its address has changed.
  const fresh = ids.filter((id) => !asked.includes(`${id} ${url}`));
  if (fresh.length === 0) return undefined;
  return {
    db: updateEditor(db, { askedEmbeds: [...asked, ...fresh.map((id) => `${id} ${url}`)] }),
    "editor/resolve-embed": [fresh, url],
  };
});
