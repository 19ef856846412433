// Operations on blocks with what they say to the person.
import "app/editor/clipboard/fx";
import "app/editor/operations/fx";
import { returnToSlides } from "components/editor/canvas/whereabouts";
import "components/editor/operations/alerts";
import { registerView } from "components/frame/registered-views/views";
import { FileNamesModal } from "components/media/dropped-files/views";
import { releaseFocus } from "headless/focus/return";
import { regFx } from "store/effects";

registerView("dropped-files-notice", FileNamesModal);
// Focus is released for whichever taker is named, before anything else. Only the taker "slide"
// goes on to the second step; for another value the effect ends after the first.
regFx("editor/take-keys", (taker) => {
  releaseFocus(document);
  if (taker === "slide") returnToSlides();
});
