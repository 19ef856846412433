import { stickerCatalogue, stickerUrl } from "app/block/sticker/core";
import type { ResolvedSlide } from "app/entities/types";
import { builtInThemes, expandTheme, fontFamilyCss } from "app/theme/core";
import { FontPicker, useSlideFonts } from "components/font-picker/views";
import { SlidePreview } from "components/slide/views";
import { StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { specimens, themeSpecimen } from "playground/stories/slides/specimens";
import { useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const section = "Component | Recipes";

const Sample: View<{ caption: string; slide: ResolvedSlide; width: number; preview?: boolean }> = ({
  caption,
  ...shown
}) => (
  <figure className="slide-sample">
    <div data-document>
      <SlidePreview {...shown} disableClick={shown.preview} />
    </div>
    <figcaption>{caption}</figcaption>
  </figure>
);

addStory({ id: "slide-blocks", label: "Slide blocks", section }, () => (
  <StoryPage title="Slide blocks">
    {Object.entries(specimens).map(([title, slide]) => (
      <StorySection key={title} title={title}>
        <div className="slide-samples">
          <Sample caption="Read-only" slide={slide} width={480} />
          <Sample caption="Preview" slide={slide} width={256} preview />
          <Sample caption="Small" slide={slide} width={128} preview />
        </div>
      </StorySection>
    ))}
  </StoryPage>
));

const themeSlides = Object.values(builtInThemes).map((theme) => themeSpecimen(expandTheme(theme)));

addStory({ id: "slide-themes", label: "Slide themes", section }, () => (
  <StoryPage title="Slide themes">
    <StorySection title="Built in">
      <div className="slide-samples">
        {themeSlides.map((slide) => (
          <Sample key={slide.id} caption={slide.theme.name} slide={slide} width={448} preview />
        ))}
      </div>
    </StorySection>
  </StoryPage>
));

addStory({ id: "stickers", label: "Stickers", section }, () => (
  <StoryPage title="Stickers">
    {[...stickerCatalogue].map(([category, { title, stickers }]) => (
      <StorySection key={category} title={title}>
        <div className="slide-samples">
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
  useSlideFonts(family ? [family] : []);
  return (
    <StoryPage title="Font picker">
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
