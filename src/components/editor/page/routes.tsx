/*
 * Registers one shared editor element for six routes, so moving between them keeps the same
 * element.
 */
import { EditorPage } from "components/editor/page/views";
import { registerRouteViews } from "components/frame/page/route-view";

const editor = <EditorPage />;

registerRouteViews({
  document: editor,
  slide: editor,
  comment: editor,
  "document-analytics": editor,
  "theme-builder": editor,
  "theme-builder-theme": editor,
});
