// A title is changed in the editor too, by its bar or the first slide, and must be kept before the rest of filing is there.
import { catalogueOf, findEntry } from "app/dashboard/catalogue";
import { withDashboard } from "app/dashboard/db";
import { tellFailure } from "app/dashboard/failures";
import { t } from "app/dashboard/texts";
import { changeDirent } from "app/dashboard/writes";
import { normalizeTitle } from "lib/text/format";
import { regEventDb, regEventFx } from "store/events";
import { regSub } from "store/subs";

// There is room for one id, so starting on another document ends the renaming of the first.
regEventDb("document/start-renaming", (db, renamingId) => withDashboard(db, { renamingId }));
regEventDb("document/stop-renaming", (db) => withDashboard(db, { renamingId: undefined }));
regSub("document/renaming-id", ({ select }) => select((db) => db.dashboard?.renamingId));

regEventFx("document/rename", ({ db }, documentId, typed, byItself) => {
  const name = normalizeTitle(typed).trim();
  const entry = findEntry(catalogueOf(db), documentId);
  // Worked out ahead of the checks, so that each way out below closes the title field. Only this
  // document's field is closed: renaming one presentation leaves a field open on another as it is.
  const ended = db.dashboard?.renamingId === documentId ? withDashboard(db, { renamingId: undefined }) : db;
  // A blank or unchanged name counts as giving up, without a write or an alert.
  if (!name || name === entry?.name) return { db: ended };
  // An entry that can't be found has no access either, and is refused here along with those the
  // person may not edit.
  if (entry?.access !== "edit") return { db: ended, ...(!byItself && tellFailure(t("presentation/not-renamed"))) };
  return {
    db: ended,
    fx: [changeDirent(db, entry, { name })],
    "analytics/track": ["document/renamed", { documentId, template: entry.documentType === "template" }],
  };
});
