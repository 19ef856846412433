/*
 * Registers a story with the toasts of a PowerPoint export, from start to failure. The exporter's
 * alerts module is imported for its effects alone; no name is taken from it.
 */
import "components/import-export/pptx-exporter/alerts";
import type { Alert } from "app/frame/alerts/core";
import { AlertView } from "components/frame/alerts/views";
import { StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";

/**
 * Two entries share a type and differ only in the count of missing elements.
 */
const toasts: Readonly<Record<string, Alert>> = {
  "While it runs": { type: "pptx/exporting", title: "Board meeting, May" },
  "Started a second time": { type: "pptx/export-running" },
  Done: { type: "pptx/exported", missing: 0 },
  "Done, with elements left out": { type: "pptx/exported", missing: 2 },
  Failed: { type: "pptx/export-failed" },
};

// The title becomes the alert's id, being unique where the type isn't.
addStory({ id: "ppt-export-toasts", label: "PPT export: Toasts", section: "Component | Recipes" }, () => (
  <StoryPage title="PPT export: Toasts" description="What a person is told about an export to PowerPoint.">
    {Object.entries(toasts).map(([title, alert]) => (
      <StorySection key={title} title={title}>
        <AlertView alert={{ ...alert, id: title }} />
      </StorySection>
    ))}
  </StoryPage>
));
