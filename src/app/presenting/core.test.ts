import type { PresenceState, PresentUser } from "app/collaboration/presence/core";
import { clipSegment, recordedTime } from "app/media/clip/core";
import { type FollowChoice, type FollowState, followState, isLedBy, keptIndex, slideToShow } from "app/presenting/core";
import type { ResolvedSlide } from "model/types";
import { expect, test } from "vitest";

/** Since when each window leads; "me" is this one. */
function presence({ me, ...others }: Record<string, number | undefined>): PresenceState {
  const members = Object.entries(others).map(([clientId, leadingSince]) => [
    clientId,
    { clientId, leadingSince } as PresentUser,
  ]);
  return { localData: { leadingSince: me }, members: Object.fromEntries(members) };
}

test.each<[string, Record<string, number | undefined>, FollowChoice | undefined, Partial<FollowState>]>([
  ["nobody leads", { a: undefined }, undefined, {}],
  ["the latest lead holds", { me: 1, a: 3, b: 2 }, undefined, { leader: "a", followed: "a" }],
  ["a leader follows nobody", { me: 3, a: 1 }, { followed: "a", leadSince: 3 }, { leader: "me", leading: true }],
  ["two at once", { me: 2, a: 2 }, undefined, { leader: "a", followed: "a" }],
  ["stopped following", { a: 1 }, { leadSince: 1 }, { leader: "a" }],
  ["a new lead gathers again", { a: 1, b: 2 }, { leadSince: 1 }, { leader: "b", followed: "b" }],
  ["chose somebody else", { a: 1, b: undefined }, { followed: "b", leadSince: 1 }, { leader: "a", followed: "b" }],
  ["the one chosen has left", {}, { followed: "b" }, {}],
])("following: %s", (_, leads, choice, expected) => {
  expect(followState(presence(leads), "me", choice)).toEqual({ leading: false, ...expected });
});

test.each([
  ["", false],
  ["a", false],
  ["me", true],
  ["b c me", true],
  // They go round by themselves.
  ["b c b", false],
])("a, who follows %s in a row, is led from here: %s", (row, expected) => {
  const all = ["a", ...row.split(" ")];
  const members = Object.fromEntries(
    all.slice(0, -1).map((clientId, index) => [clientId, { clientId, talkOf: all[index + 1] } as PresentUser]),
  );
  expect(isLedBy("me", members.a, members)).toBe(expected);
});

test.each([
  ["a", "a"],
  ["b", "c"],
  ["d", "c"],
  ["gone", undefined],
])("with b and d skipped, %s shows as %s", (wanted, shown) => {
  expect(slideToShow(wanted, [..."abcd"], [..."ac"])).toBe(shown);
});

test.each([
  ["abc", "c", 0, 2],
  ["ac", "b", 1, 1],
  ["ab", "c", 2, 1],
  ["", "a", 3, 0],
])("in %s the slide %s, last at %i, is at %i", (slideIds, slideId, last, index) => {
  expect(keptIndex([...slideIds], slideId, last)).toBe(index);
});

test("a recording's time is that of its slides' parts, and the end mark is no part", () => {
  const segments = [
    ["a", 0],
    ["b", 4000],
    ["b", 9000],
  ].map(([slideId, time]) => ({ slideId: String(slideId), time: Number(time) }));
  const slides = ["a", "plain", "b"].map(
    (id) => ({ id, clip: id === "plain" ? undefined : { segments } }) as unknown as ResolvedSlide,
  );
  expect(clipSegment({ segments }, "b")).toEqual({ start: 4000, duration: 5000 });
  expect(clipSegment({ segments }, "plain")).toBeUndefined();
  expect([recordedTime(slides, "a"), recordedTime(slides, "b"), recordedTime(slides)]).toEqual([0, 4000, 9000]);
});
