/*
 * Chooses between viewer and editor for a document, and lays out the editor. EditorPage tests the
 * right to edit and the window's size, EditablePage waits until the document named by the route is
 * the loaded one, and Content swaps the whole layout for the theme panel while a style is edited.
 * The input and slide hooks are called in EditorLayout, so they work only while that layout is
 * mounted.
 */
import { t } from "app/services/l10n";
import { stopFollowing } from "components/collaboration/presence/own-hand";
import { DataWorkbench } from "components/data/lazy";
import { canvasDropProps } from "components/editor/canvas/drops";
import { Canvas, CanvasArea } from "components/editor/canvas/views";
import { followWhereabouts } from "components/editor/canvas/whereabouts";
import { useEditorInput } from "components/editor/operations/input";
import { OptionPanels } from "components/editor/option-panels/views";
import { usePointer, useSurvivingSlide } from "components/editor/page/hooks";
import { Sidebar } from "components/editor/slide-list/sidebar";
import { EditorBar } from "components/editor/title-bar/views";
import { ErrorPageView } from "components/frame/error-page/views";
import { lazyView, ReadyGate, useWindowTitle } from "components/frame/page/pieces";
import { LazyViewer } from "components/frame/page/viewer";
import { TitleBar } from "components/frame/title-bar/views";
import { Hero } from "components/kit/display/hero/views";
import { PreloadDocumentMedia, PreloadSmallPictures } from "components/slides/preload/views";
import { TemplateBar } from "components/templates/lazy";
import { routeParam } from "lib/router";
import { useEffect } from "react";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

const EditorLayout: View = () => {
  useEditorInput();
  useSurvivingSlide();
  // Two people may each delete what the other left.
  const isEmpty = useSub("document/slide-ids").length === 0;
  // The press handler sits in the capture phase, so it hears of a press before a child can stop
  // it. The two bars at the top lie outside its div.
  return (
    <div className="editor-page" ref={usePointer()} {...canvasDropProps}>
      <TitleBar content={EditorBar} />
      <TemplateBar variant="editor" />
      <div className="editor" onPointerDownCapture={stopFollowing}>
        <PreloadDocumentMedia />
        <PreloadSmallPictures />
        <Sidebar />
        <div className="canvas-column">
          <CanvasArea>{isEmpty ? <Hero title={t("frame/no-slides")} /> : <Canvas />}</CanvasArea>
          <DataWorkbench />
        </div>
        <OptionPanels />
      </div>
    </div>
  );
};

const ThemePanel = lazyView(async () => (await import("components/editor/theme-panel/views")).ThemePanel);

/** The keys of the editor rest with it while a style is edited. */
const Content: View = () => {
  // Called here and not in EditorLayout, so that it goes on while the theme panel shows.
  useEffect(followWhereabouts, []);
  return useSub("style-editor/open") ? <ThemePanel /> : <EditorLayout />;
};

/** One element for good: going to another slide enters another route, and would render the whole page anew. */
const content = <Content />;

const EditablePage: View = () => {
  const documentId = routeParam(useSub("page/shown-route"), "documentId");
  // False while another document or none is loaded, which keeps the gate closed.
  const open = useSub("document/loaded-id") === documentId;
  const error = useSub("document/open-error");
  useWindowTitle(useSub("document/title", documentId));
  // An error wins over waiting. The key gives each document a gate of its own, so no local state
  // passes from one document to the next.
  return error ? <ErrorPageView {...error} /> : <ReadyGate key={documentId} ready={open} content={content} />;
};

/** The editor's routes. The right to edit may go, and the window may shrink, while one of them shows. */
export const EditorPage: View = () => {
  const readOnly = useSub("document/read-only");
  const onPhone = useSub("window/size-class") === "phone";
  // Either condition is enough for the viewer. The switch unmounts the editor along with its local
  // state.
  return readOnly || onPhone ? <LazyViewer /> : <EditablePage />;
};
