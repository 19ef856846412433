/*
 * Registers, when the module is loaded, the views of the public and embed routes: the document and
 * slide routes share one viewer element, the embed and player routes one player element.
 */
import { registerRouteViews } from "components/frame/page/route-view";
import { DeckGate } from "components/presenting/page";
import { PublicPlayer } from "components/presenting/player/public-player";
import { PublicViewerRoot } from "components/presenting/viewer/public";

const viewer = <DeckGate page={PublicViewerRoot} warnsOfUnsafe />;
const player = <DeckGate page={PublicPlayer} warnsOfUnsafe />;

registerRouteViews({
  "public-document": viewer,
  "public-slide": viewer,
  embed: player,
  "public-player": player,
  "public-player-slide": player,
  "public-player-beta": player,
  "public-player-beta-slide": player,
});
