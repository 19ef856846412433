/*
 * Shows templates as cards to choose from, either with a tab for each collection or with both
 * collections as sections of one scrolling list. A click on a card stores its template id in the
 * shared picker state, from which the parent view decides what to show next. The workspace's
 * templates come straight from the store, while the gallery's may still be loading or have failed.
 * Everything sits in one `ContentFrame`, whose scrolling element the cards use to draw their
 * pictures lazily.
 */
import type { ListedTemplate } from "app/templates/core";
import { Button } from "components/kit/controls/button/views";
import { Lazy } from "components/kit/layout/lazy/views";
import { FirstSlide } from "components/templates/picture";
import { GalleryFailure, TemplateTabs, useGallery } from "components/templates/pieces";
import { LoadingCards } from "components/templates/slide-picker/cards";
import { ContentFrame, change, useScrollRoot } from "components/templates/slide-picker/frame";
import { t } from "components/templates/texts";
import { useState } from "react";
import { useSub } from "store/views";
import type { Children, View } from "views";

const SHOWN_AT_FIRST = 4;

/**
 * data-idx starts at 0 in each section, but the frame counts cards through the whole list: after 4
 * workspace cards the first gallery card has index 4 there.
 */
const Cards: View<{ templates: readonly ListedTemplate[] }> = ({ templates }) => {
  // It needs a `ContentFrame` around it; elsewhere the context holds a ref to null.
  const root = useScrollRoot();
  // Preventing the default on mouse down keeps a press from focusing the card, which the frame
  // would take for keyboard navigation. The click sets the index to 0 because it will then count
  // the template's own slides.
  return (
    <div className="slide-card-list">
      {templates.map((template, index) => (
        <div key={template.id} className="slide-card-item">
          <button
            id={`card-${template.id}`}
            type="button"
            className="slide-card"
            data-idx={index}
            aria-label={template.name}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => change({ templateId: template.id, focusedIndex: 0 })}
          >
            <Lazy className="slide-picture-room" root={root}>
              <FirstSlide template={template} />
            </Lazy>
          </button>
          <label className="slide-card-title truncate" htmlFor={`card-${template.id}`}>
            {template.name}
          </label>
        </div>
      ))}
    </div>
  );
};

const GalleryCards: View = () => {
  // The first category serves as the whole gallery. Until the categories are there, `all` is
  // undefined.
  const [all] = useSub("templates/categories") ?? [];
  const { state } = useGallery();
  // Cards that are there win over the request's state, so a failure shows only when there is
  // nothing else to show.
  if (all) return <Cards templates={all.templates} />;
  return state === "error" ? <GalleryFailure /> : <LoadingCards />;
};

const Section: View<{ title: string; action?: Children; children: Children }> = ({ title, action, children }) => (
  <section>
    <div className="slide-picker-section-header">
      <h2 className="truncate">{title}</h2>
      {action}
    </div>
    {children}
  </section>
);

const WorkspaceSection: View<{ templates: readonly ListedTemplate[] }> = ({ templates }) => {
  const [showsAll, setShowsAll] = useState(false);
  const toggle = (
    <Button className="small transparent" onClick={() => setShowsAll(!showsAll)}>
      {t(showsAll ? "slides/show-less" : "slides/show-all")}
    </Button>
  );
  const name = useSub("workspace/current")?.name ?? "";
  // The toggle appears only when it has something to reveal: 4 templates show without it, while of
  // 5 the first 4 show with it.
  return (
    <Section title={t("slides/of-workspace", { name })} action={templates.length > SHOWN_AT_FIRST && toggle}>
      <Cards templates={showsAll ? templates : templates.slice(0, SHOWN_AT_FIRST)} />
    </Section>
  );
};

const CollectionTabs: View<{ isOwn: boolean }> = ({ isOwn }) => (
  <TemplateTabs
    tabs={[
      {
        id: "library-tab",
        label: t("template/library"),
        icon: isOwn ? "library-active" : "library",
        active: isOwn,
        onClick: () => change({ collection: "workspace", focusedIndex: 0 }),
      },
      {
        id: "gallery-tab",
        label: t("template/gallery"),
        icon: isOwn ? "templates" : "templates-filled",
        active: !isOwn,
        onClick: () => change({ collection: "gallery", focusedIndex: 0 }),
      },
    ]}
  />
);

export const TitleHeader: View<{ children?: Children }> = ({ children }) => (
  <div className="slide-picker-header" data-test-id="slide-picker-header">
    <b data-test-id="slide-picker-header-name">{t("slides/title")}</b>
    {children}
  </div>
);

/** `sectioned`: both collections below each other, in place of a tab for each. */
export const TemplateOverview: View<{ sectioned: boolean }> = ({ sectioned }) => {
  const own = useSub("templates/workspace");
  // Without templates of its own, a workspace falls back to the gallery, even if the stored
  // collection says otherwise.
  const isOwn = useSub("slide-picker/state").collection === "workspace" && own.length > 0;
  const { state } = useSub("templates/gallery");
  const header = !sectioned && <TitleHeader>{own.length > 0 && <CollectionTabs isOwn={isOwn} />}</TitleHeader>;
  // "Show all" is not part of `list`, so opening the section keeps the scroll position, while a
  // change of collection starts at the top.
  return (
    <ContentFrame list={`${state} ${isOwn}`} testId="slide-picker-template-overviews" header={header}>
      {sectioned && own.length > 0 && <WorkspaceSection templates={own} />}
      {sectioned && (
        <Section title={t("slides/of-gallery")}>
          <GalleryCards />
        </Section>
      )}
      {!sectioned && (isOwn ? <Cards templates={own} /> : <GalleryCards />)}
    </ContentFrame>
  );
};
