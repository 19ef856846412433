/*
 * Checks the naming helper and the queue of uploads. Importing the uploads module registers its
 * events, while the effects are replaced by stubs, so nothing is sent or stored and each
 * transition is played by hand.
 */
import "app/dashboard/library/uploads";
import { type LibraryUpload, withoutExtension } from "app/dashboard/library/core";
import { uploadsOf } from "app/dashboard/library/db";
import { initialState } from "app/db";
import { regFx } from "store/effects";
import { dispatchSync } from "store/events";
import { getState, initState } from "store/state";
import { expect, it, vi } from "vitest";

const upload = (id: string, status: LibraryUpload["status"] = "not-started"): LibraryUpload => ({
  id,
  workspaceId: "team",
  editorId: "ann",
  file: new File([], id),
  name: id,
  contentType: "image/png",
  mediaKind: "image",
  status,
  progress: 0,
  order: 1,
});

it.each([
  ["archive.tar.gz", "archive.tar"],
  ["README", "README"],
  [".png", ".png"],
])("the file %s is called %s", (file, name) => {
  expect(withoutExtension(file)).toBe(name);
});

it("four go up at once, every end makes room, and a cancelled one that still arrives is not stored", () => {
  initState(initialState());
  const started: string[] = [];
  const store = vi.fn();
  regFx("library/start-upload", ({ id }) => void started.push(id));
  regFx("library/release-upload", () => undefined);
  regFx("library/store-asset", store);

  // The unusable "x" takes no room, so the first four that wait start: a to d.
  dispatchSync(["library/add-uploads", [upload("x", "unusable"), ...[..."abcdefg"].map((id) => upload(id))]]);
  expect(started.join("")).toBe("abcd");
  // "e" was still waiting, so its end frees nothing; it only leaves the queue. Then the end of "a"
  // starts "f", and the failure of "b" starts "g".
  dispatchSync(["library/cancel-upload", "e"]);
  dispatchSync(["library/cancel-upload", "a"]);
  dispatchSync(["library/upload-changed", "b", { status: "failed" }]);
  expect(started.join("")).toBe("abcdfg");

  dispatchSync(["library/upload-changed", "a", { status: "success" }, { assetId: "a", url: "https://a.example" }]);
  expect(store).not.toHaveBeenCalled();
  // Cancelled uploads are gone from the list, while the unusable "x" and the failed "b" stay in
  // it.
  expect(uploadsOf(getState()).map(({ id }) => id)).toEqual([..."xbcdfg"]);
});
