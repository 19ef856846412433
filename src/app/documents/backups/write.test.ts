// @vitest-environment happy-dom

import { initialState } from "app/db";
import { keepBackups } from "app/documents/backups/write";
import type { DocumentManager, DocumentManagerEvents } from "app/documents/manager/types";
import { createEmitter } from "lib/async/emitter";
import { deck, documentId, id } from "model/entities/fixtures";
import { regEventFx } from "store/events";
import { getState, initState, setState } from "store/state";
import { expect, it, vi } from "vitest";

// This flag and the desktop entry below both have to be on, or a change starts no timer. The rest
// of the config stays real.
vi.mock("app/services/feature-flags/fx", () => ({ isEnabled: () => true }));
vi.mock("lib/config", async (original) => ({ ...(await original()), entry: () => true }));

it.each(["stays open behind another", "is closed"])(
  "backs up the edited presentation once, when it %s",
  async (how) => {
    // Set before the first change, so that the backup's timer is a fake one too.
    vi.useFakeTimers();
    const saved = vi.fn();
    regEventFx("document/autosave", (_, backup) => void saved(backup));
    const document = { entities: deck(1, 1) };
    initState({ ...initialState(), document: { id: documentId, ...document, meta: { title: "Plans" } as never } });
    const emitter = createEmitter<DocumentManagerEvents>();
    keepBackups(documentId, { listen: emitter.listen, document: () => document } as DocumentManager);
    emitter.trigger("local-change");
    // The second change replaces the first one's timer, so the two make one backup.
    emitter.trigger("local-change");
    // Another document takes over the state. "Plans" must still be written, since the title was
    // noted at the change.
    setState({ ...getState(), document: { id: id(9), entities: {} } });
    if (how === "is closed") emitter.trigger("closed");
    // 20 seconds are more than the default delay of 15. After "closed" the timer is already
    // cleared and must not write again.
    await vi.advanceTimersByTimeAsync(20_000);
    expect(saved.mock.calls).toEqual([[{ documentId, document, title: "Plans" }]]);
  },
);
