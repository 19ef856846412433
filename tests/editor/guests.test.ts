// What somebody who is invited to one presentation, and is no member of its workspace, can do in the editor.
import { demoPeople } from "backend/seed/cast";
import { createDeck, openEditor } from "tests/editor/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { expect, it } from "vitest";

const ostrel = setUpOstrel();

/**
 * The deck is made with one empty slide and shared by its id before the editor opens, so the
 * guest's first load already has the right to edit.
 */
async function asGuest() {
  const deck = await createDeck(ostrel, []);
  await deck.writer.share(deck.documentId, demoPeople.petra.email, "edit");
  return openEditor(ostrel, deck, "petra");
}

it("a guest can take on a slide, which the members see, and is offered no source that only members can use", async () => {
  const { app, page, deck } = await asGuest();
  await page.getByTestId("assignee-panel-toggle").click();
  await page.getByTestId("assignee-item").getByText(demoPeople.petra.name).click();
  const { page: colleague } = await openEditor(ostrel, deck);
  // The name was chosen in the guest's page, so this second session can only show it once the
  // change has gone through the backend.
  await colleague.locator(`.slides-droppable [title*="${demoPeople.petra.name}"]`).waitFor();

  await page.getByTestId("title-bar-add-chart-btn").click();
  // Waiting for a category that a guest does get proves the popover is drawn. Without it the count
  // of 0 below would also pass on an empty popover.
  await page.getByTestId("chart-popover-category-CSV file").waitFor();
  expect(await page.getByText(/ChartMogul|Team Analytics/).count()).toBe(0);
  expect(app.errors).toEqual([]);
});

it("a guest's outline becomes a presentation in a workspace of their own, once there is one", async () => {
  const { app, page } = await asGuest();
  // `exact` holds for plain strings only; Playwright ignores it for a regular expression.
  const press = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).click();
  await press("Outline");
  await press("New outline");
  await page.keyboard.type("Our harbour");
  await press("Create a presentation");
  await page.getByText("To make presentations of your own, you need a workspace.").waitFor();
  await page.getByText("Close", { exact: true }).click();

  const client = await ostrel.backend.signIn("petra");
  const own = await client.call("/create-workspace", { name: "Harbour office", userId: client.userId });
  // The workspace is made through the backend and not in the page, so the app must have heard of
  // it before the button is pressed again.
  await eventually(() => app.sub("workspace/own")).toMatchObject({ workspaceId: own.workspaceId });
  await press("Outline");
  await press(/^Our harbour/);
  await press("Create a presentation");
  await page.getByText("your private folder in Harbour office.").waitFor();
  await press("Create presentation");
  await eventually(() => app.sub("document/title")).toBe("Our harbour");
  await page.locator("#read-layer").getByText("Our harbour").waitFor();
  expect(app.address).toContain(own.workspaceId);
  // A reload throws away what the page held in memory, so the text can only come back from what
  // was stored.
  await page.reload();
  await page.locator("#read-layer").getByText("Our harbour").waitFor();
});
