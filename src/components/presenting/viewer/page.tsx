/*
 * Composes the viewer from the shown slide and the layout state in the store. While playing, a
 * player replaces the bars, sidebar, reader and comments; otherwise these are arranged for a phone
 * or a wide window. One object with the document, slides and index is passed to whichever of them
 * shows, so they agree on the position. Playing ends through a single event, sent when full screen
 * ends, when the player asks for it or when the page goes away.
 */
import { endMeasures } from "app/services/performance";
import { stopFollowing } from "components/collaboration/presence/own-hand";
import { lazyView } from "components/frame/page/pieces";
import { useShownSlide } from "components/presenting/kept-slide";
import { type DeckPageProps, fillsWindow, NothingToShow } from "components/presenting/page";
import { Player } from "components/presenting/player/views";
import { PreloadDeck } from "components/presenting/preload";
import { goToSlide, type ReaderProps } from "components/presenting/viewer/paging";
import { PhoneReader } from "components/presenting/viewer/phone";
import { Reader } from "components/presenting/viewer/reader";
import { classes } from "headless/attributes";
import { useEffect } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

/**
 * Loaded through a dynamic import. The placeholder has the sidebar's own class, so its styles
 * apply to both.
 */
const ViewerSidebar = lazyView(
  async () => (await import("components/presenting/viewer/sidebar")).ViewerSidebar,
  () => <div className="viewer-sidebar" />,
);

const stopPlaying = () => dispatch(["viewer/stop-playing"]);

/** In the viewer's place until full screen ends; where a browser has none, it fills the window. */
const ViewerPlayer: View<ReaderProps> = ({ documentId, slides, index }) => {
  const fullScreen = useSub("window/full-screen");
  // The event is returned as the cleanup, so it is sent when full screen turns off or the player
  // unmounts, not when full screen begins. If full screen never came about there is no cleanup,
  // and playing goes on in the window.
  useEffect(() => (fullScreen ? stopPlaying : undefined), [fullScreen]);
  return (
    <main ref={fillsWindow} className="viewer-player">
      <Player
        documentId={documentId}
        slides={slides}
        slideId={slides[index]?.id}
        startsPlaying={useSub("presenting/clip-wanted")}
        onSlideChange={goToSlide}
        fullscreen
        onFullscreenChange={stopPlaying}
        controlsLocked
        width="100%"
        height="100%"
      />
    </main>
  );
};

/** What the reader's routes and a public link share; `bars` stand above the slides, `comments` beside or under them. */
export const ViewerPage: View<DeckPageProps & { bars: Children; comments?: Children }> = ({
  documentId,
  bars,
  comments,
}) => {
  // With no slide to show, the id is missing: the player is then skipped even if playing is set,
  // and a notice takes the reader's place.
  const { slides, index, slideId } = useShownSlide();
  const compact = useSub("viewer/compact-layout");
  // Counts in the wide layout alone; the compact one leaves the sidebar out even when this is
  // true.
  const sidebarOpen = useSub("viewer/sidebar-open");
  const playing = useSub("viewer/playing");
  const deck = { documentId, slides, index };
  // Runs once per mount, so the measure ends with the first showing and not with later slides.
  // Returning the event makes sure that playing does not outlast the page.
  useEffect(() => {
    endMeasures("slide-shown");
    return stopPlaying;
  }, []);

  // On a phone the comments go inside the reader, above its controls. In the wide layout they
  // follow the reader in the body instead.
  const content = compact ? <PhoneReader {...deck}>{comments}</PhoneReader> : <Reader {...deck} />;
  return (
    <div className={classes("viewer-page", compact && "size-class-phone")}>
      <PreloadDeck />
      {playing && slideId ? (
        <ViewerPlayer {...deck} />
      ) : (
        <>
          {bars}
          <div className="viewer-body" onPointerDownCapture={stopFollowing}>
            {sidebarOpen && !compact && <ViewerSidebar {...deck} />}
            {slideId ? content : <NothingToShow />}
            {!compact && comments}
          </div>
        </>
      )}
    </div>
  );
};
