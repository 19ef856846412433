import type { RouteState } from "lib/router";
import { CodePreview } from "playground/playbook/code";
import { StoryPage, StorySection } from "playground/playbook/layout";
import { type AddedEntry, type StoryId, storyIdOf } from "playground/playbook/navigation";
import { useEffect } from "react";
import type { View } from "views";

type Story = View<{ route: RouteState }>;

const stories = new Map<string, Story>();
const added = new Map<string, AddedEntry>();

/** Every page of the catalogue is one story. A later one takes the place of an earlier one with the same id. */
export function registerStory(id: StoryId, view: Story): void {
  stories.set(id, view);
}

/** A story that brings its own entry in the side bar. */
export function addStory(entry: AddedEntry, view: Story): void {
  added.set(entry.id, entry);
  stories.set(entry.id, view);
}

export const addedEntries = (): readonly AddedEntry[] => [...added.values()];

export const hasStory = (id: string): boolean => stories.has(id);

const MissingStory: Story = ({ route }) => {
  useEffect(
    () => console.error("Make sure you implement story/content multimethod and require it in playbook.core"),
    [],
  );
  const match = JSON.stringify({ name: route.name, params: route.params });
  return (
    <StoryPage title="No story here" description="Nothing is registered under this address.">
      <StorySection title="To add one">
        <p>You have to implement story/content multimethod for story {match}</p>
        <CodePreview copy code={`registerStory(${JSON.stringify(storyIdOf(route))}, Story);`} />
      </StorySection>
    </StoryPage>
  );
};

export const storyFor = (route: RouteState): Story => stories.get(storyIdOf(route)) ?? MissingStory;
