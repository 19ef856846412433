/*
 * Registers four catalogue pages: the sample slides, the same blocks in each built-in theme, the
 * stickers by category, and a font picker. Most of the logic serves the recordings, whose slide is
 * given a playable source and a playback state before it is drawn. The other pages hand their data
 * straight to the views.
 */
import { stickerCatalogue, stickerUrl } from "app/slides/block/sticker/core";
import { videoUrl } from "app/slides/media/sources";
import type { ClipPlayback } from "components/slides/block/clip/types";
import { useResolved } from "components/slides/block/use-resolved";
import { FontPicker, useSlideFonts } from "components/slides/font-picker/views";
import type { DrawnSlide } from "components/slides/slide/views";
import { builtInThemes, expandTheme, fontFamilyCss } from "model/theme/core";
import type { ResolvedSlide } from "model/types";
import { StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { SlideForms, SlideSample, SlideSamples } from "playground/stories/slide-samples";
import { specimens, themeSpecimen } from "playground/stories/slides/specimens";
import { useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const section = "Component | Recipes";

/**
 * Made outside the hook, so that each render passes useResolved the same array.
 */
const speaker = [{ type: "jwplayer", mediaId: "mara" }] as const;

/** The video service gives nothing to a visitor of the catalogue, so a hosted video stands in for the recording. */
function useRecording(slide: ResolvedSlide): DrawnSlide {
  // Undefined before the first play and again after the end.
  const [status, setStatus] = useState<ClipPlayback["status"]>();
  // Both addresses arrive together or not at all; until then the empty array leaves src and url
  // undefined and the slide's children unchanged.
  const [src, url] =
    useResolved(speaker, () => Promise.all([videoUrl(speaker), videoUrl(speaker, "poster")])).value ?? [];
  const recorded = slide.children.filter((child) => child.kind === "block" && child.type === "clip" && child.clip);
  const controls = {
    onPlay: () => setStatus("playing"),
    onPause: () => setStatus("paused"),
    onEnded: () => setStatus(undefined),
  };
  const children = slide.children.map((child) => {
    if (!("clip" in child && child.clip && src && url)) return child;
    // Only the first recording can be played. The blocks are compared by identity, because the
    // recordings share one clip object and comparing clips would match them all.
    const playback = child === recorded[0] ? { clip: child.clip, src, status, ...controls } : undefined;
    return { ...child, posterFrame: { type: "image", url } as const, playback };
  });
  return { ...slide, children };
}

/**
 * A component of its own, because useRecording calls hooks and can't be called for just one title
 * inside the loop below.
 */
const RecordingForms: View<{ title: string; slide: ResolvedSlide }> = ({ title, slide }) => (
  <SlideForms title={title} slide={useRecording(slide)} />
);

addStory({ id: "slide-blocks", label: "Slide blocks", section }, () => (
  <StoryPage
    title="Slide blocks"
    description="A slide is laid out once and scaled, so its lines break alike at every size."
  >
    {Object.entries(specimens).map(([title, slide]) => {
      const Forms = title === "Recording" ? RecordingForms : SlideForms;
      return <Forms key={title} title={title} slide={slide} />;
    })}
  </StoryPage>
));

/**
 * Built once, outside the story, so the slide ids used as keys below stay the same from render to
 * render.
 */
const themeSlides = Object.values(builtInThemes).map((theme) => themeSpecimen(expandTheme(theme)));

addStory({ id: "slide-themes", label: "Slide themes", section }, () => (
  <StoryPage title="Slide themes" description="The same blocks in each theme, without a colour or a font of their own.">
    <SlideSamples title="Built in">
      {themeSlides.map((slide) => (
        <SlideSample key={slide.id} caption={slide.theme.name} slide={slide} />
      ))}
    </SlideSamples>
  </StoryPage>
));

// The alt text is the file name up to its first dot: "hooray.png" gives "hooray".
addStory({ id: "stickers", label: "Stickers", section }, () => (
  <StoryPage title="Stickers" description="Every sticker that ships with Ostrel, by category.">
    {[...stickerCatalogue].map(([category, { title, stickers }]) => (
      <StorySection key={category} title={title}>
        <div className="sticker-samples">
          {stickers.map((name) => (
            <img
              key={name}
              src={stickerUrl(category, name, { preview: true })}
              alt={name.replace(/\..*/, "")}
              width={112}
              height={112}
              loading="lazy"
            />
          ))}
        </div>
      </StorySection>
    ))}
  </StoryPage>
));

const FontPickerStory: View = () => {
  const [name, setName] = useState("Inter");
  const family = useSub("fonts/family", name);
  // While the family isn't known the hook still runs, with an empty list, since hooks have to be
  // called on every render.
  useSlideFonts(family ? [family] : []);
  return (
    <StoryPage title="Font picker" description="A family is loaded when it is chosen.">
      <StorySection title="With a sample">
        <div className="font-picker-sample">
          <FontPicker value={name} onChange={setName} />
          <p style={{ fontFamily: fontFamilyCss(name) }}>Nobody sleeps at the airport</p>
        </div>
      </StorySection>
    </StoryPage>
  );
};

addStory({ id: "font-picker", label: "Font picker", section }, FontPickerStory);
