// What the title bars and the canvas show of other people. It comes once the page has nothing better to do.

import { lazyView } from "components/frame/page/pieces";
import { idle } from "lib/async/idle";
import { type AreaId, loadAreas } from "store/areas";
import type { View } from "views";

const LATEST_MS = 1000;

/** `width`: px kept free meanwhile, so that nothing beside it moves. */
function idleView<Props extends {}>(
  areas: readonly AreaId[],
  load: () => Promise<View<Props>>,
  width = 0,
): View<Props> {
  async function loadWhenIdle(): Promise<View<Props>> {
    await idle(LATEST_MS);
    const [view] = await Promise.all([load(), loadAreas(areas)]);
    return view;
  }
  return lazyView(loadWhenIdle, () => width > 0 && <span style={{ width }} />);
}

const inbox = () => import("components/collaboration/notifications/views");
const calls = () => import("components/collaboration/live-collab/views");

export const InboxPopover = idleView(["inbox"], async () => (await inbox()).InboxPopover, 36);
export const PhoneBell = idleView(["inbox"], async () => (await inbox()).PhoneBell, 36);
export const PeopleAndCall = idleView(["calls", "comments"], async () => (await calls()).PeopleAndCall);
export const CallOverlays = idleView(["calls"], async () => (await calls()).CallOverlays);

export const InboxPage = lazyView(async () => {
  const [views] = await Promise.all([inbox(), loadAreas(["inbox"])]);
  return views.InboxPage;
});
