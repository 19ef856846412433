/*
 * Registers one story that shows the error screens one below the other, each under its code as
 * heading and element id.
 */
import { ErrorPageLayout, errorScreens } from "components/frame/error-page/views";
import { AppError } from "components/frame/root/views";
import { UnsafeDocumentPage } from "components/frame/unsafe-document/views";
import { StoryPage, StorySection } from "playground/playbook/layout";
import { addStory } from "playground/playbook/story";
import "./styles.css";

/**
 * Codes that begin with "sync-" or "storage-" offer a reload, all others the way back to the
 * presentations. Here the button does nothing.
 */
const actionFor = (code: string) => ({
  label: /^(sync|storage)-/.test(code) ? "Reload" : "All presentations",
  handler: () => undefined,
});

addStory({ id: "error-pages", label: "Error pages", section: "Component | Recipes" }, () => {
  // Called while rendering, not when the module loads.
  const screens = Object.entries(errorScreens()).map(
    ([code, content]) => [code, <ErrorPageLayout key={code} content={content} action={actionFor(code)} />] as const,
  );
  // The two pages with components of their own come last and would replace a screen of the same
  // name.
  const pages = {
    ...Object.fromEntries(screens),
    unsafe: <UnsafeDocumentPage documentId="story" />,
    "app-error": <AppError />,
  };
  return (
    <StoryPage
      title="Error pages"
      description="In place of a page that can’t be shown: what happened, what is safe, what to do."
    >
      {Object.entries(pages).map(([name, page]) => (
        <StorySection key={name} id={name} title={name}>
          <div className="story-screen">{page}</div>
        </StorySection>
      ))}
    </StoryPage>
  );
});
