export { CodePreview, CopyButton } from "playground/playbook/code";
export type { StoryId } from "playground/playbook/navigation";
export { addStory, registerStory } from "playground/playbook/registry";
export { SchemaView } from "playground/playbook/schema";
