// The views of comments bring a rich-text editor, so they come when they are opened.
import { lazyView } from "components/frame/page/pieces";
import { loadAreas } from "store/areas";

async function views() {
  const [loaded] = await Promise.all([import("components/collaboration/comments/views"), loadAreas(["comments"])]);
  return loaded;
}

export const CommentsPanel = lazyView(async () => (await views()).CommentsPanel);
export const PlayerComments = lazyView(async () => (await views()).PlayerCommentSection);
export const PhoneComments = lazyView(
  async () => (await import("components/collaboration/comments/phone")).PhoneComments,
  () => null,
);
