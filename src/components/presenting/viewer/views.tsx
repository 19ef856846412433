/*
 * Puts together the page for reading a presentation: the bars, and the comments handed to
 * ViewerPage as a finished element. One subscription, the compact layout, decides both: it brings
 * the phone's bar and comments, otherwise there are title bar, template bar and a side panel.
 */
import { CommentsPanel, PhoneComments, PhoneCommentsPlace } from "components/collaboration/comments/lazy";
import { TitleBar } from "components/frame/title-bar/views";
import { type DeckPageProps, useDeckTitle } from "components/presenting/page";
import { ViewingBar } from "components/presenting/viewer/bar";
import { ViewerPage } from "components/presenting/viewer/page";
import { PhoneDocumentBar } from "components/presenting/viewer/phone-bar";
import { TemplateBar } from "components/templates/lazy";
import { useSub } from "store/views";
import type { View } from "views";

const Comments: View = () => {
  const isOpen = useSub("viewer/comments-open");
  const compact = useSub("viewer/compact-layout");
  // Only a missing count means that there are no comments here; with a count of 0 the panel can
  // still be shown.
  const isThere = useSub("viewer/comment-count") !== undefined;
  const mayComment = useSub("viewer/may-comment");
  // `isOpen` plays no part in the compact layout. Without a count, those who may comment get
  // PhoneCommentsPlace and others nothing.
  if (compact) return isThere ? <PhoneComments /> : mayComment && <PhoneCommentsPlace />;
  return (
    isThere &&
    isOpen && (
      <aside className="option-panel">
        <CommentsPanel />
      </aside>
    )
  );
};

/** To read a presentation: on the reader's routes, and on phones in place of editor and player. */
export const ViewerRoot: View<DeckPageProps> = ({ documentId }) => {
  const title = useDeckTitle();
  const bars = useSub("viewer/compact-layout") ? (
    <PhoneDocumentBar documentId={documentId} title={title} isPublic={false} />
  ) : (
    <>
      <TitleBar content={ViewingBar} />
      <TemplateBar variant="reader" />
    </>
  );
  return <ViewerPage documentId={documentId} bars={bars} comments={<Comments />} />;
};
