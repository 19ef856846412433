import { regFx } from "store/effects";
import { dispatch } from "store/events";

const waiting = new Map<string, ReturnType<typeof setTimeout>>();

regFx("dispatch-later", (entries) => {
  for (const entry of entries) setTimeout(dispatch, entry.ms, entry.dispatch);
});

regFx("dispatch-debounce", ({ key, ms, dispatch: event }) => {
  clearTimeout(waiting.get(key));
  const fire = () => {
    waiting.delete(key);
    dispatch(event);
  };
  waiting.set(key, setTimeout(fire, ms));
});
