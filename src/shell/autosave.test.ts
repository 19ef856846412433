/*
 * Sends "autosave/save" to a started shell and then looks into its "backups" folder: how files are
 * named, which of them are kept and which ids are refused. The checks are repeated through `soon`,
 * because the files change in the background.
 */
import fs from "node:fs";
import path from "node:path";
import { soon, startShell } from "shell/testing";
import { expect, onTestFinished, test, vi } from "vitest";

const DECK = "0b9f7a52-6c1e-4f0a-9d55-2f3c1e7a9b10";
/**
 * Differs in the first character only, enough for the filters by prefix to keep the two apart.
 */
const OTHER_DECK = "1b9f7a52-6c1e-4f0a-9d55-2f3c1e7a9b10";

async function start() {
  const shell = await startShell();
  const folder = path.join(shell.folder, "backups");
  const save = (more: object = {}) =>
    shell.tell("autosave/save", { documentId: DECK, documentTitle: "Plan", content: "{:new true}", ...more });
  return { ...shell, folder, save, names: () => fs.readdirSync(folder).sort() };
}

// Titles are cut to 20 characters by default. In St. John's 17:57 UTC is 14:27, at an offset of
// minus 3:30; separators and the line break become "_", dots stay.
test.each([
  ["Europe/Berlin", "A plan for the whole of next year", "2026-12-21T18_57_47+01_00--A plan for the whole"],
  ["UTC", "", "2026-12-21T17_57_47Z--"],
  ["America/St_Johns", "../a\\b:c?\n", "2026-12-21T14_27_47-03_30--.._a_b_c__"],
])("a backup's name in %s for the title %j", async (zone, documentTitle, name) => {
  vi.stubEnv("TZ", zone);
  const { save, names, folder } = await start();
  // Without fake timers this sets only the date, so `soon` can go on waiting in real time.
  vi.setSystemTime("2026-12-21T17:57:47Z");
  onTestFinished(() => void vi.useRealTimers());
  await save({ documentTitle });
  await soon(() => expect(names()).toEqual([`${DECK}--${name}.ostrel`]));
  expect(fs.readFileSync(path.join(folder, names()[0] ?? ""), "utf8")).toBe("{:new true}");
});

// By default five stay: the new one and four of the five older, so age 5 goes. With a count of 1
// no older one is left.
test.each([
  [undefined, ["new", "1", "2", "3", "4"]],
  [1, ["new"]],
])("with the count %s the newest stay, whatever their names say", async (fileCount, kept) => {
  const { save, names, folder } = await start();
  // The later a name, the older its file: the clock was set back.
  for (const age of [1, 2, 3, 4, 5]) {
    for (const deck of [DECK, OTHER_DECK]) {
      const file = path.join(folder, `${deck}--209${age}.ostrel`);
      fs.writeFileSync(file, "");
      fs.utimesSync(file, 1000 - age, 1000 - age);
    }
  }
  await save({ featureFlagConfig: { fileCount } });
  const own = () => names().filter((name) => name.startsWith(DECK));
  // The new name begins with the current year, which sorts before "209", so "new" comes first.
  await soon(() => expect(own().map((name) => /--209(\d)\./.exec(name)?.[1] ?? "new")).toEqual(kept));
  expect(names().filter((name) => name.startsWith(OTHER_DECK))).toHaveLength(5);
});

test("an id that is no UUID writes nothing", async () => {
  const { save, names, log, folder } = await start();
  await save({ documentId: "../escaped" });
  await soon(() => expect(log()).toContain("no UUID"));
  // Joined to the folder, this id would lead to its parent, so that is searched too.
  expect([names(), fs.readdirSync(path.dirname(folder)).filter((name) => name.includes("escaped"))]).toEqual([[], []]);
});
