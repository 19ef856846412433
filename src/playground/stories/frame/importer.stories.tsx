/*
 * Registers a story that shows the import dialog in each of its states side by side. The states
 * are plain data laid over the importer's initial state, so no file is read and no import runs.
 */
import { type ImporterState, initialImporter } from "app/import-export/importer/core";
import { ImporterContent } from "components/import-export/importer/views";
import { mapValues } from "lib/collections";
import { States, StoryPage, StorySection } from "playground/playbook/layout";
import { registerStory } from "playground/playbook/story";

const nothing = () => undefined;
const presentation = { documentId: "", workspaceId: "", locationName: "Spring plans" };

/**
 * Only the differences from the initial state are listed; the empty entry is that state itself.
 */
const states: Readonly<Record<string, Partial<ImporterState>>> = {
  "at first": {},
  working: { status: "processing" },
  done: { status: "success", presentation },
  "done, but for some elements": { status: "success", presentation, unsupported: { chart: 2, diagram: 1 } },
  failed: { status: "error" },
  "a file of another type": { status: "unsupported-file-type" },
};

/**
 * The sample is spread last so that it wins over the initial values. All callbacks do nothing, so
 * the dialog stays in its state.
 */
const dialog = (state: Partial<ImporterState>) => (
  <div className="modal">
    <ImporterContent
      state={{ ...initialImporter, ...state }}
      onFile={nothing}
      onClose={nothing}
      onRetry={nothing}
      onOpen={nothing}
    />
  </div>
);

registerStory("import-ppt-modal", () => (
  <StoryPage title="Import PPT Modal" description="Takes a PowerPoint file, and tells how its import goes.">
    <StorySection>
      <States of={mapValues(states, dialog)} />
    </StorySection>
  </StoryPage>
));
