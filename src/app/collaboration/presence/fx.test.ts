import "app/collaboration/presence/fx";
import type { PresentUser } from "app/collaboration/presence/core";
import { initialState } from "app/db";
import { regFx } from "store/effects";
import { dispatchSync, regEventFx } from "store/events";
import { initState } from "store/state";
import { readSub } from "store/subs";
import { settle } from "tests/support/sync";
import { expect, test } from "vitest";

test("following opens each slide that the person goes to, until they leave", async () => {
  const params = { workspaceId: "w", documentId: "d" };
  initState({ ...initialState(), document: { id: "d", entities: {} }, route: { name: "reader-document", params } });
  const happened: unknown[] = [];
  regFx("router/navigate-replace", (route) => void happened.push(route));
  regEventFx("alerts/show", (_, { type }) => void happened.push(type));
  async function annIsOn(slideId?: string): Promise<void> {
    const ann = { clientId: "ann", displayName: "Ann", slideId } as PresentUser;
    dispatchSync(["presence/changed", ["document", "d"], { localData: {}, members: slideId ? { ann } : {} }]);
    await settle();
  }

  await annIsOn("1");
  dispatchSync(["presence/follow", "ann", "the one she has just left"]);
  await annIsOn("1");
  await annIsOn("2");
  expect(readSub("presence/followed-user")?.displayName).toBe("Ann");
  await annIsOn(undefined);
  await annIsOn("3");
  const slide = (slideId: string) => ({ name: "reader-slide", params: { ...params, slideId } });
  expect(happened).toEqual([slide("1"), "presence/follow", slide("2"), "presence/followed-user-left"]);
});
