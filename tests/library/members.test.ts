/*
 * Tests the members page and the invitation dialog, often with two people's windows open at once
 * so that a change made in one has to show in the other. People are invited, given another role,
 * removed, made owner or turned from guest to member through the page itself, while mails,
 * sign-ups and faults go through the backend of `ostrel`. `choose` does the work in the role menu
 * of a row, and the tests wait for rows to change before they go on.
 */
import { params, press, told } from "tests/dashboard/support";
import { confirm, row } from "tests/library/support";
import { demoPeople } from "tests/support/backend";
import { type AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { expect, test } from "vitest";

const ostrel = setUpOstrel();
const at = { name: "workspace-editors", params } as const;

/**
 * The option is looked up in the whole page and not in the row, so only one menu may be open. A
 * row without a role button makes this wait until it times out.
 */
async function choose(app: AppWindow, person: string, option: string): Promise<void> {
  await row(app, person).getByTestId("select-editor-role").click();
  await app.page.getByRole("option", { name: option, exact: true }).click();
}

test("an invitation becomes a member's row, whose role is changed and who is removed again", async () => {
  const app = await ostrel.open({ as: "tomas", at });
  const field = app.page.getByLabel("Their e-mail address");
  // Typed in capitals, and still recognised as somebody who is there already.
  await field.fill("MIRA@vesper.example");
  await field.press("Enter");
  await app.page.getByText("is a member or has been invited already").waitFor();

  const email = "ida@harbour.example";
  // Half a second in which the second address can be typed while the first is on its way. The
  // answer must then leave the field alone, which the check of its value below relies on.
  await ostrel.backend.setFaults([{ path: "/create-invitations", delay: 500, times: 1 }]);
  await field.fill(email);
  await field.press("Enter");
  // The next one is written before the answer comes.
  await app.page.keyboard.type("ole@harbour.example");
  await row(app, email).getByText("PENDING").waitFor();
  expect(await field.inputValue()).toBe("ole@harbour.example");
  await field.press("Enter");
  await row(app, "ole@harbour.example").getByText("PENDING").waitFor();
  await eventually(() => field.inputValue()).toBe("");
  // The token is the last part of the link in the mail: a path that ends in `/abc` gives `abc`.
  const invitationToken = (await ostrel.backend.mails(email))[0]?.link.split("/").at(-1) ?? "";
  const { call, userId } = await ostrel.backend.signUp(email);
  await call("/join-workspace-by-invitation", { userId, invitationToken });
  await row(app, email).getByTestId("select-editor-role").waitFor();
  // The role menu shows that the member's row is there; a count of one shows that the pending row
  // with the same address has gone.
  await eventually(() => row(app, email).count()).toBe(1);

  // Refuses one change only. The same option is then chosen a second time, which has to work from
  // the row as the failure left it.
  await ostrel.backend.setFaults([{ path: "/set-editor-role", status: 403, times: 1 }]);
  await choose(app, email, "Admin");
  await row(app, email).getByRole("img", { name: "The role wasn’t changed" }).waitFor();
  await choose(app, email, "Admin");
  await row(app, email).getByRole("button", { name: "Admin" }).waitFor();
  await choose(app, email, "Remove from workspace");
  await confirm(app);
  await row(app, email).waitFor({ state: "detached" });
});

test("a member can only leave; the owner hands over after a question, and the member's page follows", async () => {
  // Both pages are open before anything changes, and the second is never reloaded: its invite
  // button at the end has to come from the handover alone.
  const [mara, jonas] = await Promise.all([ostrel.open({ as: "mara", at }), ostrel.open({ as: "jonas", at })]);
  await row(jonas, "Jonas Berg").getByTestId("select-editor-leave").click();
  await eventually(() => jonas.page.getByRole("option").allTextContents()).toEqual(["Leave workspace"]);
  await jonas.page.keyboard.press("Escape");
  // Leaving is all a plain member may do, so neither the invitation parts nor a role menu may be
  // on the page.
  expect(await jonas.page.locator(".invite-form, .invitation-options, [data-test-id=select-editor-role]").count()).toBe(
    0,
  );

  await choose(mara, "Jonas Berg", "Owner");
  await press(mara, "Make owner");
  await row(mara, "Mara Lindqvist").getByRole("button", { name: "Admin" }).waitFor();
  // The former owner is an admin now and gets no button in the new owner's row.
  await eventually(() => row(mara, "Jonas Berg").getByRole("button").count()).toBe(0);
  await jonas.page.getByTestId("workspace-invite-member-btn").waitFor();
});

test("a member invites people right after opening the dashboard, but lets no whole domain in", async () => {
  const app = await ostrel.open({ as: "leyla", at: { name: "invite-members", params } });
  const field = app.page.getByLabel("E-mail addresses");
  await field.fill("bo@harbour.example");
  await field.press("Enter");
  expect(await app.page.getByTestId("enable-discoverable-domain").count()).toBe(0);
  // One mistyped address waits to be mended, and the others with it.
  await field.fill("cy@harbour");
  // The button counts only the address already entered, hence 1. Once the text in the field is a
  // proper address it counts as well, without Enter, and the label says 2.
  await press(app, "Invite 1 person");
  await app.page.getByText("“cy@harbour” isn’t an e-mail address").waitFor();
  await field.fill("cy@harbour.example");
  await press(app, "Invite 2 people");
  await eventually(() => ostrel.backend.mails("cy@harbour.example")).toHaveLength(1);
  // A single mail although the button was pressed twice: the attempt with the mistyped address
  // held this one back too.
  await eventually(() => ostrel.backend.mails("bo@harbour.example")).toHaveLength(1);
  await told(app, "2 people are invited to Vesper Line");
  expect(app.errors).toEqual([]);

  await app.navigate({ name: "invite-members", params });
  await field.fill("jonas@vesper.example");
  await press(app, "Invite 1 person");
  await told(app, "They are members or invited already");
});

test("the guests' address holds while they load, and leads to the members once the last has become one", async () => {
  // One answer comes late, so the guests' tab is open for a while before it is known whether there
  // are guests.
  await ostrel.backend.setFaults([{ path: "/fetch-editors", delay: 500, times: 1 }]);
  const petra = await ostrel.open({ as: "petra" });
  expect(await petra.ready()).toBe("guest-workspace");
  const app = await ostrel.open({ as: "tomas", at: { ...at, params: { ...params, tab: "guests" } } });
  await row(app, "Petra Novak").getByTestId("convert-guest-to-member-btn").click();
  await told(app, "Petra Novak");
  await row(app, "Petra Novak").getByTestId("select-editor-role").waitFor();
  // Read once, after the new row is there: by then the page must have left the tab that has no
  // guests any more.
  expect(app.address).not.toContain("guests");
  // `ready` is passed on as a bare function, so it has to be bound to its window.
  await eventually(petra.ready.bind(petra)).toBe("dashboard");
});

test("somebody who is removed leaves the page at once; once asked back, the accepted invitation's notice goes", async () => {
  const [mara, leyla] = await Promise.all([ostrel.open({ as: "mara", at }), ostrel.open({ as: "leyla", at })]);
  // Her page must have loaded the members first; otherwise the removal could reach her before
  // there is a page to leave.
  await row(leyla, "Mara Lindqvist").waitFor();
  await choose(mara, "Leyla", "Remove from workspace");
  await confirm(mara);
  await eventually(() => leyla.address).toContain("join");

  await mara.goto({ name: "invite-members", params });
  const field = mara.page.getByLabel("E-mail addresses");
  await field.fill(demoPeople.leyla.email);
  await field.press("Enter");
  await press(mara, "Invite 1 person");
  // A locator is looked up anew at each use, so the same one serves for the notice coming and for
  // its going.
  const notice = leyla.page.getByText("invited you to the workspace");
  await notice.waitFor();
  await press(leyla, "Accept");
  await leyla.page.getByText("All presentations").first().waitFor();
  await notice.waitFor({ state: "detached", timeout: 3000 });
  expect(leyla.errors).toEqual([]);
});
