/*
 * Plays the deck for someone who opened a public link. The slides and the current one come from
 * the store, and each move inside the player is sent back there as an event, so the store learns
 * of it at once.
 */
import { useShownSlide } from "components/presenting/kept-slide";
import { type DeckPageProps, NothingToShow, useDeckTitle, websiteLink } from "components/presenting/page";
import { Player } from "components/presenting/player/views";
import { PreloadDeck } from "components/presenting/preload";
import { dispatchSync } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";

/** For public links, also in other sites' frames. */
export const PublicPlayer: View<DeckPageProps> = ({ documentId }) => {
  const { slides, slideId } = useShownSlide();
  // Undefined while the store has no document meta, and passed on like that.
  const showLogo = useSub("document/meta")?.showLogo;
  useDeckTitle();
  // Stands after all the hooks, which must run in the same order on every render; from here on
  // slideId is not empty.
  if (!slideId) return <NothingToShow />;
  return (
    <>
      <PreloadDeck />
      <Player
        documentId={documentId}
        slides={slides}
        slideId={slideId}
        onSlideChange={(id) => dispatchSync(["viewer/go-to-slide", id])}
        controlsLocked
        showLogo={showLogo}
        logoUrl={websiteLink("public-player", "public-links", documentId)}
        width="100%"
        height="100%"
      />
    </>
  );
};
