// What the page tells the backend about its use and its faults.
import { deck } from "model/entities/fixtures";
import { demoWorkspaces } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel({ env: { OSTREL_EXCEPTION_TRACKING: "1" } });
const { workspaceId } = demoWorkspaces.vesper;

/** An event whose answer a reload has cut off is sent again, under the same id. */
function openings(): readonly unknown[] {
  // Grouping by the event's id merges what was sent twice, and the smallest rowid keeps the order
  // of first arrival. An event holds its details as JSON text within JSON, hence the two parses;
  // one without details yields undefined and is filtered out.
  return ostrel.backend
    .sql("SELECT event FROM trackedEvents GROUP BY json_extract(event, '$.eid') ORDER BY min(rowid)")
    .map(({ event }) => JSON.parse(JSON.parse(String(event)).ue_pr ?? "{}").data)
    .filter((event) => event?.schema.includes("presentation_opened"))
    .map(({ data }) => data);
}

test("the collector hears of a presentation that is opened by a card or a link, with its slides and the right to it", async () => {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  const { documentId } = await mara.createDeck(undefined, { entities: (id) => deck(3, 1, id) });
  const app = await ostrel.open({ as: "mara", at: { name: "dashboard", params: { workspaceId } } });
  const opened = { slideCount: 3, access: "edit" };
  await app.page.locator(`a[href$="${documentId}"]`).click();
  await eventually(openings).toMatchObject([{ ...opened, method: "click", source: "dashboard" }]);
  // Opening the same address by a reload counts as a link, not a click. toMatchObject wants arrays
  // of equal length, so exactly one event has to be added.
  await app.page.reload();
  await eventually(openings).toMatchObject([opened, { ...opened, method: "link" }]);
});

test("an error or rejection that nothing catches reaches the backend once, with its stack and the page's state", async () => {
  const { page } = await ostrel.open({ as: "mara" });
  await page.evaluate(() => {
    // Neither is caught: the first reaches the window as an error, the second as an unhandled
    // rejection.
    reportError(new Error("Out of steam"));
    void Promise.reject(new Error("Off the rails"));
  });
  const report = (text: string) => ({
    stack: expect.stringContaining(text),
    data: expect.stringContaining("debugState"),
  });
  // Sorted by stack, "Off" comes before "Out" whichever arrives first. Two rows for two faults
  // also means that neither was reported twice.
  await eventually(() => ostrel.backend.sql("SELECT * FROM errorReports ORDER BY stack")).toMatchObject([
    report("Off the rails"),
    report("Out of steam"),
  ]);
});
