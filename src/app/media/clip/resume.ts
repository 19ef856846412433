import { keptTakeIds } from "app/media/clip/kept";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";

// Hardly any start finds one, and the others fetch nothing of the studio.
regEventFx("clip/resume-takes", () => ({ "clip/find-takes": true }));
regFx("clip/find-takes", async () => {
  for (const id of await keptTakeIds()) dispatch(["take/resume", id]);
});
