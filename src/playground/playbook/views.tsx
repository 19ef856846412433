/*
 * Puts the playground page together from the current route: the side bar with a theme switch, and
 * next to it the story. The eager glob runs the story modules as this module loads, so the
 * registry is filled before Playbook first looks a story up. The route gives both the id, which
 * marks the side bar entry, and the component to draw. A story that throws is caught by the
 * boundary, and the side bar remains usable.
 */
import { Hero } from "components/kit/display/hero/views";
import { schemeCss } from "components/kit/theme/core";
import { ErrorBoundary } from "headless/views";
import type { AppThemeName } from "lib/color/app-themes";
import { errorMessage } from "lib/error";
import { storyIdOf } from "playground/playbook/navigation";
import { storyFor } from "playground/playbook/registry";
import { Sidebar } from "playground/playbook/sidebar";
import { useEffect, useState } from "react";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

// Stories register themselves.
import.meta.glob("../stories/**/{stories,*.stories}.tsx", { eager: true });

/**
 * The order of the keys is the order of the buttons.
 */
const THEMES = { light: "Light", dark: "Dark", pro: "Pro" } as const;

/** On the root element, so that what floats takes it too. */
function useChosenTheme() {
  // Stays undefined until a button is pressed; up to then the root element is left alone and no
  // extra style is drawn.
  const [theme, setTheme] = useState<AppThemeName>();
  useEffect(() => {
    if (!theme) return;
    const { dataset } = document.documentElement;
    const before = dataset.theme;
    dataset.theme = theme;
    return () => {
      dataset.theme = before;
    };
  }, [theme]);
  return [theme, setTheme] as const;
}

/** The whole page: side bar and the story of the route. */
export const Playbook: View = () => {
  const route = useSub("router/current-route");
  const [theme, setTheme] = useChosenTheme();
  if (!route) return null;
  // Also serves as the key of the main element: another id mounts a new one, so scroll position
  // and a caught error don't carry over to the next story.
  const id = storyIdOf(route);
  const Story = storyFor(route);
  return (
    <div className="playbook">
      {theme && <style type="text/css">{schemeCss(theme)}</style>}
      <Sidebar active={id}>
        <fieldset className="segments" aria-label="Theme">
          {(Object.keys(THEMES) as AppThemeName[]).map((name) => {
            // The state is asked first because the effect writes to the root element only after
            // this render. Without a choice, the theme already set there is marked.
            const chosen = name === (theme ?? document.documentElement.dataset.theme);
            return (
              <button
                key={name}
                type="button"
                className={chosen ? "selected" : undefined}
                aria-pressed={chosen}
                onClick={() => setTheme(name)}
              >
                {THEMES[name]}
              </button>
            );
          })}
        </fieldset>
      </Sidebar>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also for the keyboard */}
      <main key={id} className="playbook-content" tabIndex={0} data-story={id}>
        <ErrorBoundary
          fallback={(error, _, reset) => (
            <Hero
              className="story-failed"
              title="This story failed"
              description={errorMessage(error)}
              action={{ label: "Try again", onClick: reset }}
            />
          )}
        >
          <Story route={route} />
        </ErrorBoundary>
      </main>
    </div>
  );
};
