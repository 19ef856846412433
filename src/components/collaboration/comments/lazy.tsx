// The views of comments bring a rich-text editor, so they come when they are opened.
import { lazyView } from "components/frame/page/pieces";
import { loadAreas } from "store/areas";
import type { View } from "views";

async function views() {
  const [loaded] = await Promise.all([import("components/collaboration/comments/views"), loadAreas(["comments"])]);
  return loaded;
}

export const CommentsPanel = lazyView(async () => (await views()).CommentsPanel);
export const PlayerComments = lazyView(async () => (await views()).PlayerCommentSection);

/** The slide above it must not jump when the bar comes. */
export const PhoneCommentsPlace: View = () => <div className="phone-comments-place" />;

export const PhoneComments = lazyView(
  async () => (await import("components/collaboration/comments/phone")).PhoneComments,
  PhoneCommentsPlace,
);
