/*
 * Checks that both outcomes of converting a guest end only that guest's request and show an alert,
 * and that only success fetches the members again. Spies stand in for the fetch effect and the
 * alert event, so no backend is needed.
 */
import "app/dashboard/workspace/guests";
import { initialState } from "app/db";
import { regFx } from "store/effects";
import { dispatchSync, regEventDb } from "store/events";
import { getState, initState } from "store/state";
import { expect, it, vi } from "vitest";

const guest = { editorId: "me", guestId: "petra", guestName: "Petra" };

it.each([
  [["workspace/guest-converted", { ...guest, memberId: "member" }], [[{ editorId: "me", workspaceId: "team" }]]],
  [["workspace/guest-convert-failed", guest], []],
] as const)(
  "ends a guest's request with an alert, and fetches the members only when they changed (%#)",
  async (event, fetches) => {
    const db = initialState();
    initState({
      ...db,
      workspaces: { ...db.workspaces, currentId: "team", guestRequests: new Set(["petra", "other"]) },
    });
    const [fetchMembers, showAlert] = [vi.fn(), vi.fn((state) => state)];
    regFx("workspace/fetch-editors", fetchMembers);
    regEventDb("alerts/show", showAlert);

    dispatchSync(event);

    expect(getState().workspaces.guestRequests).toEqual(new Set(["other"]));
    expect(fetchMembers.mock.calls).toEqual(fetches);
    const alert = expect.objectContaining({ type: event[0], guestName: "Petra", timeout: 8000 });
    // The alert goes out through a dispatch effect, which needn't have run when dispatchSync
    // returns, so this one expectation waits.
    await vi.waitFor(() => expect(showAlert).toHaveBeenCalledWith(expect.anything(), alert));
  },
);
