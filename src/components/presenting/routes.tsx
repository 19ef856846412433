/*
 * Registers, as a side effect of loading the module, the views of the player, speaker and reader
 * routes, each inside a DeckGate. Routes that show the same page are given the same element.
 */
import { registerRouteViews } from "components/frame/page/route-view";
import { DeckGate, type DeckPageProps, useDeckTitle } from "components/presenting/page";
import { PresentingPage } from "components/presenting/player/presenting-page";
import { SpeakerView } from "components/presenting/speaker-view/views";
import { ViewerRoot } from "components/presenting/viewer/views";
import { useSub } from "store/views";
import type { View } from "views";

/**
 * The layout is read on each render, so when it changes, the one page is unmounted and the other
 * starts with fresh state.
 */
const PlayerPage: View<DeckPageProps> = (props) =>
  useSub("viewer/compact-layout") ? <ViewerRoot {...props} /> : <PresentingPage {...props} />;

/** In the window itself: there is no player to move. */
const SpeakerViewPage: View = () => {
  useDeckTitle();
  return <SpeakerView slideId={useSub("presenting/shown-slide-id")} />;
};

export const ReaderPage: View = () => <DeckGate page={ViewerRoot} />;

const player = <DeckGate page={PlayerPage} warnsOfUnsafe />;
const reader = <ReaderPage />;

registerRouteViews({
  player,
  "player-slide": player,
  "speaker-view": <DeckGate page={SpeakerViewPage} />,
  "reader-document": reader,
  "reader-slide": reader,
  "reader-comment": reader,
});
