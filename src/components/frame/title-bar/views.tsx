import type { SizeClass } from "app/frame/db";
import { editorRoutes } from "app/frame/routes";
import { type RouteName, routeParam } from "lib/router";
import type { DocumentId, WorkspaceId } from "model/types";
import { useSub } from "store/views";
import type { View } from "views";

export { TitleBarLayout } from "components/frame/title-bar/pieces";

/** What a page's bar gets. */
export interface TitleBarProps {
  /** A presentation that is only read counts as the reader's. */
  readonly page: RouteName;
  readonly workspaceId?: WorkspaceId;
  readonly documentId?: DocumentId;
  readonly readOnly: boolean;
  readonly disabled: boolean;
  readonly fullScreen: boolean;
  readonly sizeClass: SizeClass;
}

/** The bar of the page shown. */
export const TitleBar: View<{
  /** An area brings its own bar, so that the first script has none. */
  content: View<TitleBarProps>;
  disabled?: boolean;
  readOnly?: boolean;
}> = (given) => {
  const route = useSub("page/shown-route");
  const viewOnly = useSub("document/read-only");
  const failed = useSub("document/open-error") !== undefined;
  const readOnly = given.readOnly ?? viewOnly;
  const props: TitleBarProps = {
    page: readOnly && editorRoutes.has(route?.name) ? "reader-slide" : (route?.name ?? "app"),
    workspaceId: routeParam(route, "workspaceId"),
    documentId: routeParam(route, "documentId"),
    readOnly,
    disabled: given.disabled ?? failed,
    fullScreen: useSub("window/full-screen"),
    sizeClass: useSub("window/size-class"),
  };
  const Content = given.content;
  return (
    <header id="title-bar">
      <Content {...props} />
    </header>
  );
};
