import { Player } from "components/presenting/player/views";
import { addStory } from "playground/playbook/story";
import { specimens } from "playground/stories/slides/specimens";

const slides = Object.values(specimens);

addStory({ id: "mobile-crash", label: "Team Tarn — Mobile Safari crash", section: "Playground" }, () => (
  <div style={{ border: "1px solid magenta" }}>
    <Player slides={slides} documentId={crypto.randomUUID()} height={300} />
  </div>
));
