import "app/editor/slides/subs";
import { StatusBadge, UserDots } from "components/editor/slide-list/marks";
import type { SlideId } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";

/** Who is on a slide, how far it is and whose it is. */
export const SlideMarks: View<{ slideId: SlideId }> = ({ slideId }) => {
  const { status, assignee } = useSub("slides/info", slideId);
  return (
    <div className="viewer-slide-marks">
      <div className="slide-gutter">
        <UserDots slideId={slideId} />
      </div>
      <StatusBadge status={status} assignee={assignee} />
    </div>
  );
};
