/*
 * Shows a document as one scrolling column of thumbnails, each as wide as the list.
 */
import { t } from "app/services/l10n";
import { type Feature, NotBuiltNote } from "components/frame/not-built/views";
import { TitleBar } from "components/frame/title-bar/views";
import { useResizeObserver } from "components/kit/hooks";
import { SlideThumbnail } from "components/slides/slide/views";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Defined outside the view so that it remains the same function. React calls a changed ref
 * callback again, so an inline one would pull the reader back to the current slide with each
 * render. It gets null when the slide goes away.
 */
const reveal = (slide: HTMLElement | null) => slide?.scrollIntoView({ block: "nearest" });

/** On phones: the open document's slides under each other, starting at the address's. */
export const PhoneDeck: View<{ missing: Feature }> = ({ missing }) => {
  // If this slide isn't in the list, no item gets the ref and nothing is scrolled.
  const currentId = useSub("editor/current-slide-id");
  // There is no size before the first measurement, so the items are drawn empty until a width is
  // known.
  const [list, size] = useResizeObserver();
  return (
    <div className="editor-page">
      <TitleBar />
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: so that a keyboard can scroll it */}
      <main className="phone-deck" tabIndex={0}>
        <NotBuiltNote feature={missing} />
        <ol ref={list} aria-label={t("frame/slides")} data-document>
          {useSub("document/slide-ids").map((slideId) => (
            <li
              key={slideId}
              ref={slideId === currentId ? reveal : undefined}
              className="phone-deck-slide"
              data-test-id={slideId === currentId ? "current-slide" : undefined}
            >
              {size && <SlideThumbnail slideId={slideId} width={size[0]} scrollRoot=".phone-deck" />}
            </li>
          ))}
        </ol>
      </main>
    </div>
  );
};
