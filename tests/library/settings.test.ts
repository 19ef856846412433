/*
 * Tests the settings of a workspace, of the notifications and of a person's own account. Most
 * steps come in pairs: a change is refused by a fault, the page has to say so and keep or restore
 * its state, and the same change then goes through. `stored` in each test reads what the backend
 * holds, so that a page which only looks right doesn't pass. Two of the tests end by deleting what
 * they worked on.
 */
import { randomUUID } from "node:crypto";
import { id } from "model/entities/fixtures";
import { params, press, told } from "tests/dashboard/support";
import { confirm, photo } from "tests/library/support";
import { demoPeople, demoWorkspaces } from "tests/support/backend";
import { eventually, setUpOstrel } from "tests/support/browser";
import { Writer } from "tests/support/documents";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
/**
 * One 403 and no more: the next call to the path fails and the one after it goes through, with
 * nothing to clear in between.
 */
const refuseOnce = (path: string) => ostrel.backend.setFaults([{ path, status: 403, times: 1 }]);

test("a workspace gets a name, a logo and a domain, takes back a switch that failed, and is deleted after a question", async () => {
  // The test deletes its workspace, so it takes this one and leaves the one in `params`, where the
  // page has to end up afterwards.
  const { workspaceId } = demoWorkspaces.studio;
  const app = await ostrel.open({ as: "mara", at: { name: "workspace-settings", params: { workspaceId } } });
  const { page } = app;
  const { call, userId } = await ostrel.backend.signIn("mara");
  // Gives undefined once the workspace is no longer in the list, which is how the deletion is
  // recognised below.
  const stored = async () =>
    (await call("/fetch-workspaces", { userId })).find((one) => one.workspaceId === workspaceId);

  await page.getByTestId("settings-rename-workspace-btn").click();
  await page.keyboard.type("No");
  await page.keyboard.press("Escape");
  // The focus is back at the button.
  await page.keyboard.press("Enter");
  // The old name is back in the field: Escape dropped the typed "No" and kept no draft of it.
  expect(await page.getByTestId("settings-rename-workspace-input").inputValue()).toBe("Night School");
  await page.getByTestId("settings-rename-workspace-input").fill("Day School");
  await refuseOnce("/set-workspace-name");
  await press(app, "Save");
  await page.getByText("The workspace’s name wasn’t saved").waitFor();
  // Pressed again without typing, so the refused save must have left the form open with the new
  // name in it.
  await press(app, "Save");
  await page.getByTestId("settings-rename-workspace-btn").waitFor();
  await page.getByTestId("upload-image").setInputFiles(photo("yellow-flower"));
  await press(app, "Turn on");
  // A capital letter is enough to keep the button off; the domain has to be typed exactly as it is
  // written.
  await page.getByTestId("domain-confirmation-text-field").fill("Vesper.example");
  expect(await page.getByTestId("domain-confirmation-modal-confirm-btn").isDisabled()).toBe(true);
  await page.getByTestId("domain-confirmation-text-field").fill("vesper.example");
  await page.keyboard.press("Enter");
  // The address of the logo can't be known beforehand, so any string will do; the name and the
  // list of domains must match.
  const changed = { name: "Day School", picture: expect.any(String), discoverableDomains: ["vesper.example"] };
  await eventually(stored).toMatchObject(changed);

  await refuseOnce("/set-workspace-presentation-analytics-consent-collection");
  await page.getByRole("switch").click();
  await told(app, "The consent setting wasn’t saved");
  await eventually(() => page.getByRole("switch").isChecked()).toBe(false);

  await page.getByTestId("delete-workspace-button").click();
  await confirm(app);
  await told(app, "Day School is deleted");
  await eventually(stored).toBeUndefined();
  await eventually(() => app.address).toContain(params.workspaceId);
});

test("the switches decide what goes out by mail and to Slack, and one that can't be stored goes back", async () => {
  const app = await ostrel.open({ as: "leyla", at: "/app/preferences/notifications" });
  const { page } = app;
  // One is to be notified and owns the deck, the other writes the comments; nobody would learn
  // about notifications from comments of their own.
  const [leyla, mara] = await Promise.all([
    Writer.signIn(ostrel.backend, "leyla"),
    Writer.signIn(ostrel.backend, "mara"),
  ]);
  const { documentId } = await leyla.createDeck();
  const stored = async (key: string) => (await leyla.live(leyla.vspace, "preference"))[key]?.value;
  // Posts a comment with a random text and returns the kinds of messages that contain it, so
  // earlier comments don't interfere. They are sorted, as the order of sending doesn't matter. The
  // messages are read once, right after the comment is written, without polling.
  async function sentForComment() {
    const message = randomUUID();
    const comment = { documentId, editorId: mara.editorId, slideId: id(1000), message, createdAt: 1, updatedAt: 1 };
    await mara.set(["document", documentId], "comment", randomUUID(), comment);
    const sent = (await ostrel.backend.mails()).filter(({ html }) => html.includes(message));
    return sent.map(({ kind }) => kind).toSorted();
  }

  // Listening starts before the click; the new page could otherwise open unnoticed.
  const opened = app.context.waitForEvent("page");
  await press(app, "Connect");
  const consent = await opened;
  await consent.getByRole("button", { name: "Allow", exact: true }).click();
  await consent.getByText("Connected as").waitFor();
  await consent.close();
  // Stands for the person coming back to the window after giving consent in the other one.
  await page.evaluate(() => dispatchEvent(new Event("focus")));
  expect(await sentForComment()).toEqual(["comment", "slack-message"]);

  await page.getByTestId("slack-checkbox").uncheck();
  await eventually(() => stored("slackNotifications")).toBe(false);
  expect(await sentForComment()).toEqual(["comment"]);

  await press(app, "Back");
  await page.getByTestId("account-settings-go-to-notifications").click();
  const comments = page.getByTestId("comment-email-notification-checkbox");
  // Has no `times`, so a repeated attempt fails as well until the faults are cleared. The box was
  // on and must be on again.
  await ostrel.backend.setFaults([{ path: "/push-objects", status: 500 }]);
  await comments.click();
  await told(app, "The setting couldn’t be saved");
  await eventually(() => comments.isChecked()).toBe(true);
  await ostrel.backend.setFaults([]);
  await comments.click();
  await eventually(() => stored("allowsCommentEmails")).toBe(false);
  // Slack was switched off above and mail is off now, so nothing is left to send.
  expect(await sentForComment()).toEqual([]);
});

test("a person changes their picture and name, and deletes their account at the second try", async () => {
  const app = await ostrel.open({ as: "bram", at: { name: "dashboard", params } });
  const { page } = app;
  const { userId, email } = demoPeople.bram;
  // Reads the row itself, since it stays after the deletion, with an empty name and a time in
  // `deletedAt`.
  const stored = () => ostrel.backend.sql("SELECT name, picture, deletedAt FROM people WHERE userId = ?", userId)[0];
  await app.dispatch(["modal/open", "account-settings", { step: "avatar" }]);
  // Not a picture, so the dialog has to say so and keep Save off until a real one is chosen.
  await page.getByTestId("upload-avatar").setInputFiles("package.json");
  await page.getByText("The picture wasn’t saved").waitFor();
  expect(await page.getByRole("button", { name: "Save" }).isDisabled()).toBe(true);
  await page.getByTestId("upload-avatar").setInputFiles(photo("yellow-flower"));
  await page.getByRole("button", { name: "Save" }).press("Enter");
  await page.getByTestId("account-image-preview").waitFor({ state: "detached" });
  // The button is off again; the keys stay with the dialog.
  await page.locator(".modal:focus").waitFor();
  await press(app, "Back");
  await page.getByTestId("account-settings-go-to-name").click();
  await press(app, "Edit");
  await page.getByTestId("change-name-input").fill("Br");
  await page.keyboard.press("Escape");
  await press(app, "Edit");
  await page.getByTestId("change-name-input").fill("Bram de Wit");
  await page.keyboard.press("Enter");
  await eventually(stored).toMatchObject({ name: "Bram de Wit", picture: expect.any(String) });

  await press(app, "Back");
  await page.getByTestId("account-settings-delete-user").click();
  const field = page.getByTestId("user-account-deletion-email-verification");
  await refuseOnce("/delete-user");
  await field.fill(email.toUpperCase());
  // If capitals were accepted, this click would use up the single refusal, and the next would
  // delete the account before the check that it still exists.
  await confirm(app);
  await field.fill(email);
  await confirm(app);
  await page.getByText("Your account wasn’t deleted").waitFor();
  expect(stored()).toMatchObject({ deletedAt: null });
  await confirm(app);
  await page.getByText("Your account is deleted.").waitFor();
  expect(stored()).toMatchObject({ name: "", deletedAt: expect.any(Number) });
});
