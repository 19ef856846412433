/*
 * Checks how two tabs of one browser share a session: signing in, changing the person and signing
 * out in one of them must reach the other. Both tabs belong to one browser context and so share
 * cookies and storage, while each keeps its own address to return to.
 */
import { atHostedPage, backendHas, makeUnsentFolder, signedInAs } from "tests/app/fixtures";
import { demoPeople, demoWorkspaces } from "tests/support/backend";
import { AppWindow, eventually, setUpOstrel } from "tests/support/browser";
import { afterEach, expect, it } from "vitest";

const ostrel = setUpOstrel();
const { workspaceId } = demoWorkspaces.vesper;
const trash = `/app/dashboard/${workspaceId}/trash`;
const home = `/app/dashboard/${workspaceId}/home`;

afterEach(() => ostrel.backend.setFaults([]));

async function bothAtHostedPage() {
  const first = await ostrel.open({ at: trash });
  await atHostedPage(first);
  // Made by hand in the first tab's context. A second `ostrel.open` isn't used, as the tabs have
  // to share their storage.
  const second = new AppWindow(await first.context.newPage(), ostrel.backend.url);
  await second.goto(home);
  await atHostedPage(second);
  return [first, second] as const;
}

it("each tab comes back from the sign-in to its own link", async () => {
  const [first, second] = await bothAtHostedPage();
  await first.signIn("mara");
  await second.signIn("mara");
  expect([first.address, second.address]).toEqual([trash, home]);
});

it("when somebody else signs in in one tab, the other stops showing the first person", async () => {
  const [first, second] = await bothAtHostedPage();
  await first.signIn("mara");
  await second.signIn("tomas");
  // The first tab reloads meanwhile, and can't be asked while it does.
  await eventually(() => signedInAs(first).catch(() => undefined)).toBe(demoPeople.tomas.email);
  expect([await first.ready(), await second.ready()]).toEqual(["trash", "home"]);
  expect(await signedInAs(second)).toBe(demoPeople.tomas.email);
  expect([...first.errors, ...second.errors]).toEqual([]);
});

it("signing out asks about what the other tab hasn't sent, ends both, and the way back shows nothing", async () => {
  const first = await ostrel.open({ as: "mara", at: trash });
  await first.navigate({ name: "home", params: { workspaceId } });
  const second = await first.openSecond(trash);
  await makeUnsentFolder(ostrel.backend, second, "From the other tab");
  await first.dispatch(["auth/logout"]);
  await first.page.getByRole("button", { name: "Stay signed in" }).click();

  await ostrel.backend.setFaults([]);
  await eventually(() => backendHas(ostrel.backend, "From the other tab")).toBe(true);
  // The backend having the folder isn't enough. The second tab must also have dropped its sync
  // errors, or the log-out could ask again.
  await eventually(() => second.state((db) => db.syncErrors)).toEqual([]);
  await first.dispatch(["auth/logout"]);
  await Promise.all([atHostedPage(first), atHostedPage(second)]);
  expect(second.errors.filter((error) => error.includes("storage-failed"))).toEqual([]);

  const answer = await first.page.goBack({ waitUntil: "commit" });
  // Going back does reach the old address, but it has to lead on to the log-in. The count of zero
  // shows that no person is offered there, so the hosted session has ended, too.
  expect(answer?.url()).toMatch(trash);
  await first.page.waitForURL(/authorize/, { waitUntil: "commit" });
  expect(await first.page.getByText("Continue as").count()).toBe(0);
});
