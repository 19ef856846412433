/*
 * Follows one private folder through sharing in the browser: Mara invites two members, lowers and
 * removes one, and the other leaves. The steps are clicked in the dialog, while the shares
 * themselves are read from the backend. Each step waits for the outcome of the one before, as they
 * all work on the same folder.
 */
import { addDeck, addFolder, card, params, press, told } from "tests/dashboard/support";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();

test("a private folder is shared with two members; one is lowered and removed, the other leaves", async () => {
  const mara = await Writer.signIn(ostrel.backend, "mara");
  const folderId = await addFolder(mara, "Drafts", undefined, mara.privateSpace);
  await addDeck(mara, "First draft", folderId, mara.privateSpace);
  // The privileges of this folder's shares only, without names. They are sorted because the order
  // of the stored objects doesn't matter here.
  const privileges = async () =>
    Object.values(await mara.live(mara.privateSpace, "share-info"))
      .flatMap((share) => ("itemId" in share && share.itemId === folderId ? share.privilege : []))
      .sort();

  const owner = await ostrel.open({ as: "mara", at: { name: "private-folder", params: { ...params, folderId } } });
  const { page } = owner;
  await page.getByTestId("share-folder-dialog-button").click();
  const field = page.getByTestId("share-folder-invite-field");
  await field.fill("nobody");
  await page.getByText("No member matches “nobody”.").waitFor();
  await field.clear();
  await field.fill("jonas");
  await page.getByRole("option", { name: "Jonas Berg" }).waitFor();
  await page.keyboard.press("Enter");
  await field.fill("ley");
  await page.getByRole("option", { name: "Leyla Demir" }).waitFor();
  // The arrow and the first Enter choose Leyla, and the second Enter sends the invitation for
  // both.
  for (const key of ["ArrowDown", "Enter", "Enter"]) await page.keyboard.press(key);
  await told(owner, "“Drafts” is shared with");
  await eventually(privileges).toEqual(["edit", "edit"]);

  // Looked up anew at each use, so it still fits after the list has been redrawn.
  const jonas = page.getByTestId("invitee-list-element").filter({ hasText: "Jonas Berg" }).getByRole("button");
  const choice = (name: string) => page.locator(".share-privilege-picker").getByRole("button", { name });
  await jonas.click();
  await choice("Can view").click();
  // Leyla has “edit” and Jonas “view”. Waiting here keeps the removal from overtaking the change.
  await eventually(privileges).toEqual(["edit", "view"]);
  await jonas.click();
  await choice("Remove").click();
  await eventually(privileges).toEqual(["edit"]);

  const leyla = await ostrel.open({ as: "leyla", at: { name: "shared-folder", params: { ...params, folderId } } });
  await card(leyla, "First draft").waitFor();
  await leyla.page.getByTestId("share-folder-dialog-button").click();
  await leyla.page.getByTestId("folder-sharing-dialog-leave").click();
  await press(leyla, "Leave folder");
  await told(leyla, "You have left “Drafts”");
  // Mara's window was open all along and must notice without a reload that nobody shares the
  // folder any more.
  await eventually(() => page.getByTestId("share-folder-dialog-button").textContent()).toBe("Share");
  expect(owner.errors).toEqual([]);
});
