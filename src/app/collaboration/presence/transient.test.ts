/*
 * Feeds `draggedByOthers` one acceptable change and three kinds of bad one, and checks what is
 * merged over the stored entities.
 */
import type { PresentUsers } from "app/collaboration/presence/core";
import { draggedByOthers } from "app/collaboration/presence/transient";
import type { EntityMap } from "model/types";
import { expect, it } from "vitest";

it("believes others only the place of what is stored", () => {
  const frame = { xStart: 0, xEnd: 1, yStart: 0, yEnd: 1 };
  const moved = { ...frame, xEnd: 0.5 };
  const image = (id: string) => ({ id, kind: "block", type: "image", url: "a", frame }) as const;
  const stored: EntityMap = { a: image("a"), b: image("b"), s: { id: "s", kind: "slide", children: [] } };
  const transient = {
    a: { frame: moved, url: "forged" },
    b: { frame: { ...frame, xEnd: 1e300 } },
    s: { frame },
    unknown: { frame },
  };
  // The forged `url` is dropped from "a"; "b" goes entirely, since 1e300 exceeds the limit of 100
  // and `frame` is required; a slide takes no frame, so "s" stays as stored.
  expect(draggedByOthers({ them: { transient } } as unknown as PresentUsers, stored)).toEqual({
    a: { ...image("a"), frame: moved },
    s: stored.s,
  });
});
