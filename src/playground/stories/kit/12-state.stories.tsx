/*
 * Draws a titled section for each entry of `stateSchemas`, in the order of its keys, so a part
 * that gains a schema there appears here without a change.
 */
import { stateSchemas } from "app/services/specs/application";
import { StoryPage, StorySection } from "playground/playbook/layout";
import { registerStory, SchemaView } from "playground/playbook/story";

registerStory("app-db", () => (
  <StoryPage
    title="App DB"
    description="The parts of the application’s state that have a schema. Bold keys are required."
  >
    {Object.entries(stateSchemas).map(([key, schema]) => (
      <StorySection key={key} title={key}>
        <div>
          <SchemaView schema={schema} />
        </div>
      </StorySection>
    ))}
  </StoryPage>
));
