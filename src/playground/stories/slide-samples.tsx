/*
 * Draws sample slides with captions, alone or as a set of three forms of one slide. `SlideSample`
 * measures its place first and then draws the slide at that width, so the surrounding styles
 * decide the size. `readOnly` turns off both the preview mode and the blocking of clicks.
 */
import { useFittedSize } from "components/kit/hooks";
import { type DrawnSlide, SlidePreview } from "components/slides/slide/views";
import { StorySection } from "playground/playbook/layout";
import type { Children, View } from "views";
import "./slide-samples.css";

/** A slide as wide as its place. */
export const SlideSample: View<{ caption: string; slide: DrawnSlide; readOnly?: boolean }> = ({
  caption,
  slide,
  readOnly,
}) => {
  // Without a width nothing is drawn yet. The `!!` below matters for 0, which React would
  // otherwise print as text.
  const { ref, width } = useFittedSize();
  return (
    <figure className="slide-sample">
      <figcaption>{caption}</figcaption>
      <div ref={ref} data-document>
        {!!width && <SlidePreview slide={slide} width={width} preview={!readOnly} disableClick={!readOnly} />}
      </div>
    </figure>
  );
};

export const SlideSamples: View<{ title: string; children: Children }> = ({ title, children }) => (
  <StorySection title={title}>
    <div className="slide-samples">{children}</div>
  </StorySection>
);

/** The same slide as it is read, as a preview and as a thumbnail. */
export const SlideForms: View<{ title: string; slide: DrawnSlide }> = ({ title, slide }) => (
  <StorySection title={title}>
    <div className="slide-forms">
      <SlideSample caption="read-only" slide={slide} readOnly />
      <SlideSample caption="preview" slide={slide} />
      <SlideSample caption="small" slide={slide} />
    </div>
  </StorySection>
);
