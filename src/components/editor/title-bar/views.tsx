import { ConnectedUsers } from "components/collaboration/presence/views";
import { InsertButtons } from "components/editor/title-bar/insert-buttons";
import { PlayButton, ShareButton, UndoButton } from "components/frame/title-bar/buttons";
import { BackToDashboardButton, Headline, TitleBarDivider, TitleBarLayout } from "components/frame/title-bar/pieces";
import type { TitleBarProps } from "components/frame/title-bar/views";
import { OutlineButton } from "components/text/outline/button";
import type { View } from "views";
import "./styles.css";

export const EditorBar: View<TitleBarProps> = ({ documentId, disabled }) => (
  <TitleBarLayout
    className="editor-bar"
    left={
      <>
        <BackToDashboardButton />
        <Headline documentId={documentId} readOnly={false} />
        <TitleBarDivider />
        <UndoButton />
      </>
    }
    center={<InsertButtons disabled={disabled} />}
    right={
      <>
        <OutlineButton />
        {documentId && <ConnectedUsers documentId={documentId} />}
        <ShareButton documentId={documentId} disabled={disabled} />
        <PlayButton disabled={disabled} />
      </>
    }
  />
);
