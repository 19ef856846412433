// A page with nothing but slides on it, for tests that look at what the browser draws.
import "components/kit/theme/styles.css";
import "modules/features";
import "app/editor/slides/fx";
import "app/editor/slides/subs";
import { initialState } from "app/db";
import { textSize } from "app/slides/block/dom";
import { embedPlayerState } from "app/slides/embed/player";
import { installFontFaces } from "app/slides/fonts/dom";
import { adaptSlidesToTheme } from "app/slides/fonts/metrics";
import { mediaSettled } from "app/slides/media/load-tracker";
import { restyleBlock } from "app/slides/text-style/dom";
import { SlideList } from "components/editor/slide-list/views";
import { EditableBlock } from "components/slides/block/editable/views";
import { type BlockViewProps, RenderBlock } from "components/slides/block/views";
import { ScaledBox } from "components/slides/slide/scaled";
import {
  DocumentSlides,
  type DrawnSlide,
  SlideContainer,
  type SlideOptions,
  SlidePreview,
} from "components/slides/slide/views";
import { setConfig } from "lib/config";
import { REFERENCE_WIDTH } from "lib/geometry";
import { fitFontScale } from "lib/text/fit/dom";
import type { DocumentId, EntityMap, SlideId } from "model/types";
import { specimens } from "playground/stories/slides/specimens";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { dispatchSync } from "store/events";
import { initState } from "store/state";
import { useSub } from "store/views";
import type { Children, View } from "views";

// Both addresses start with a slash, so they resolve against whatever host serves this page.
// Config and store are set up once, as the module loads and before anything is drawn.
setConfig({ "resources-url": "/", web_fonts_endpoint: "/fonts/css" });
initState(initialState());

const root = createRoot(document.getElementById("stage") ?? document.body);
/**
 * A plain render call only schedules the work. With flushSync the new content is in the document
 * when draw returns, so a test can measure it in the next statement.
 */
const draw = (content: Children) => flushSync(() => root.render(content));

/** What the views reported: slide links that were followed, failures, and blocks whose content was drawn. */
const seen = { links: [] as SlideId[], errors: [] as string[], drawn: [] as string[] };
/**
 * The braceless handlers use void to drop the number that push returns. Errors are kept as text,
 * so their stack is lost.
 */
const reporting = {
  onSlideLinkClick: (slideId: SlideId) => void seen.links.push(slideId),
  onError: (error: unknown) => void seen.errors.push(String(error)),
  renderBlock: (props: BlockViewProps) => {
    // Noted on each render and not once per block: an id that stands here twice was rendered
    // twice.
    seen.drawn.push(props.block.id);
    return <RenderBlock {...props} />;
  },
};

const Deck: View = () => {
  const slideIds = useSub("document/slide-ids");
  // Without a chosen slide the first one is shown. In an empty deck this is undefined, and the box
  // below stays empty.
  const currentId = useSub("editor/current-slide-id") ?? slideIds[0];
  return (
    <div style={{ display: "flex", height: "100vh" }}>
      <div style={{ display: "flex", width: 184 }}>
        <SlideList />
      </div>
      <div className="current-slide">
        <ScaledBox width={800}>
          {currentId && <SlideContainer key={currentId} slideId={currentId} width={REFERENCE_WIDTH} />}
        </ScaledBox>
      </div>
    </div>
  );
};

const stage = {
  seen,
  mediaSettled,
  specimens,
  // Unmounting comes first, so that whatever the views report while they go is wiped too. The
  // lists are emptied in place because the handlers and the stage share the same arrays.
  clear(): void {
    draw(null);
    for (const list of Object.values(seen)) list.length = 0;
    scrollTo(0, 0);
  },
  // Later spreads win: options can replace the reporting handlers, and editable replaces
  // renderBlock whatever the options say. Editable slides therefore add nothing to seen.drawn.
  show: (slide: DrawnSlide, options: SlideOptions & { editable?: boolean }) =>
    draw(
      <SlidePreview
        slide={slide}
        {...reporting}
        {...options}
        {...(options.editable && { renderBlock: EditableBlock })}
      />,
    ),
  showPages: (entities: EntityMap) => draw(<DocumentSlides entities={entities} width={960} />),
  openDeck(documentId: DocumentId, entities: EntityMap): void {
    // Deck takes no props and reads its slides from the store, so the entities must be there
    // before it is drawn.
    dispatchSync(["entities/document-changed", documentId, entities]);
    draw(<Deck />);
  },
  adaptSlidesToTheme,
  dispatchSync,
  embedPlayerState,
  fitFontScale,
  installFontFaces,
  restyleBlock,
  textSize,
};

declare global {
  interface Window {
    stage: typeof stage;
  }
}
// Set at the very end of the module, so once a test finds it, everything above has run.
window.stage = stage;
