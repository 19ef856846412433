/*
 * Runs following through the real event handlers, with presence reported as a channel would report
 * it. Navigation and alerts are replaced by recorders that write to one list, so the tests check
 * their order as well. Each test starts with Ann followed on slide 1, and with that slide's
 * opening and the follow notice already in the list.
 */
import "app/collaboration/presence/fx";
import "app/documents/entities/fx";
import "app/slides/subs";
import type { PresenceState, PresentUser } from "app/collaboration/presence/core";
import { initialState } from "app/db";
import { deck, documentId, id } from "model/entities/fixtures";
import { regFx } from "store/effects";
import { dispatchSync, regEventFx } from "store/events";
import { initState } from "store/state";
import { readSub } from "store/subs";
import { settle } from "tests/support/sync";
import { beforeEach, expect, test } from "vitest";

const params = { workspaceId: "w", documentId };
const slide = (number: number) => id(number * 1000);
const happened: unknown[] = [];
regFx("router/navigate-replace", (route) => void happened.push(route));
// The void matters: push returns the new length, and what a handler returns is taken as its
// effects.
regEventFx("alerts/show", (_, { type }) => void happened.push(type));
const opened = (number: number) => ({ name: "reader-slide", params: { ...params, slideId: slide(number) } });

async function hears(state: Partial<PresenceState>): Promise<void> {
  dispatchSync(["presence/changed", ["document", documentId], { localData: {}, members: {}, ...state }]);
  await settle();
}

/** Nothing: she is there, and has not told yet where. */
function annIsOn(number?: number): Promise<void> {
  const ann = { clientId: "ann", displayName: "Ann", slideId: number && slide(number) } as PresentUser;
  return hears({ members: { ann } });
}

beforeEach(async () => {
  initState({
    ...initialState(),
    document: { id: documentId, entities: deck(3, 0) },
    route: { name: "reader-document", params },
  });
  await annIsOn(1);
  happened.length = 0;
  // The slide passed here is out of date on purpose: the one Ann tells of herself has to win.
  dispatchSync(["presence/follow", "ann", "the one she has just left"]);
  await settle();
  // The same slide again must open nothing.
  await annIsOn(1);
});

test("following opens each slide that the person goes to, until they leave", async () => {
  await annIsOn(2);
  expect(readSub("presence/followed-user")?.displayName).toBe("Ann");
  // Nobody is there while the connection holds, so she has left. Following ends, and her return on
  // slide 3 opens nothing.
  await hears({});
  await annIsOn(3);
  expect(happened).toEqual([opened(1), "presence/follow", opened(2), "presence/followed-user-left"]);
});

test("following outlasts a lost connection, and then tells who has really gone", async () => {
  // Members are empty here as well, but offline keeps that from counting as a departure.
  await hears({ offline: true });
  await annIsOn();
  await annIsOn(1);
  await annIsOn(3);
  await hears({ offline: true });
  await hears({});
  expect(happened).toEqual([opened(1), "presence/follow", opened(3), "presence/followed-user-left"]);
});

test("a slide that the person has just made is opened once it is there", async () => {
  // The deck has three slides, so the fourth can't be opened yet; the changed document below sets
  // it off.
  await annIsOn(4);
  expect(happened).toEqual([opened(1), "presence/follow"]);
  dispatchSync(["entities/document-changed", documentId, deck(4, 0)]);
  await settle();
  expect(happened.slice(2)).toEqual([opened(4)]);
});
