/*
 * Plays the specimens of the slide stories together in one `Player`, inside a coloured border that
 * shows its edges.
 */
import { Player } from "components/presenting/player/views";
import { StoryPage } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import { specimens } from "playground/stories/slides/specimens";

/**
 * Collected once, when the module loads, so renders of the story pass the same array.
 */
const slides = Object.values(specimens);

addStory({ id: "mobile-crash", label: "Team Tarn — Mobile Safari crash", section: "Playground" }, () => (
  <StoryPage
    title="Mobile Safari crash"
    description="Every kind of block in one player, to find what a phone can’t draw."
  >
    <div style={{ border: "1px solid magenta" }}>
      <Player slides={slides} documentId={crypto.randomUUID()} height={300} />
    </div>
  </StoryPage>
));
