/*
 * Lists the styles a user can pick from and puts an options menu beside those that can be managed.
 * The document's own styles come first, then the entry that creates one, then the workspace's
 * shared styles. The built-in themes stand at the top when the document has no styles and at the
 * end otherwise. Each row applies its style by dispatching an event, and the highlight follows
 * from the store's current style.
 */
import { t } from "app/text/styles/texts";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Item, NamedPopover } from "components/kit/overlays/popover/views";
import { StyleMenu, WorkspaceStyleMenu } from "components/text/styles/menus";
import { StylePreview } from "components/text/styles/preview";
import { builtInThemes } from "model/theme/core";
import type { Theme } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { Children, View } from "views";

interface StyleItemProps {
  readonly style: Theme;
  /**
   * Own and built-in styles share the first event, while shared ones need the second. The row
   * sends it with the style's id alone, so the handler has to find the style by that id.
   */
  readonly event: "styles/apply" | "styles/apply-workspace-style";
  /** Built-in themes have none. */
  readonly menu?: Children;
}

/**
 * The popover's name contains the style's id, which keeps the menus of different rows apart. It is
 * nested because the row itself is shown inside the switcher's popover.
 */
const StyleItem: View<StyleItemProps> = ({ style, event, menu }) => (
  <div className="style-switcher-row">
    <Item
      testId="style-switcher-style-item"
      icon={<StylePreview style={style} />}
      title={style.name}
      hint={style.name}
      highlight={useSub("styles/current") === style.id}
      onClick={() => dispatch([event, style.id])}
    />
    {menu && (
      <NamedPopover
        name={`edit-style/${style.id}`}
        nested
        closeOnClick
        align="right"
        minWidth={200}
        content={menu}
        trigger={<IconButton name="dots-vertical" className="small" aria-label={t("styles/options", style)} />}
      />
    )}
  </div>
);

export const StyleSwitcher: View = () => {
  // Its length steers two things. At 0 the built-in themes take the place of the list; at 1 the
  // only style gets deletable=false, so its menu offers no deletion; from 2 on each of them can be
  // deleted.
  const own = useSub("styles/all");
  const shared = useSub("styles/workspace");
  const workspace = useSub("workspace/current");
  const editsAll = useSub("dev-flags/state")["theme-builder"];
  // Built once and placed in one of two spots whose conditions, length 0 and length above 0,
  // exclude each other, so the themes never appear twice.
  const readyMade = Object.values(builtInThemes).map((style) => (
    <StyleItem key={style.id} style={style} event="styles/apply" />
  ));
  return (
    <>
      <div className="popover-title-small">
        <span className="popover-title-small-label">{t("styles/title")}</span>
        {editsAll && (
          <Button
            className="transparent small"
            testId="style-switcher-edit"
            onClick={() => dispatch(["styles/open-panel"])}
          >
            {t("styles/edit-all")}
          </Button>
        )}
      </div>
      {own.length === 0 && readyMade}
      {own.map((style) => (
        <StyleItem
          key={style.id}
          style={style}
          event="styles/apply"
          menu={<StyleMenu id={style.id} deletable={own.length > 1} />}
        />
      ))}
      <Item
        className="style-switcher-create-style"
        icon={
          <span className="style-item-preview new">
            <SvgIcon name="create-new-style" />
          </span>
        }
        title={t("styles/create")}
        onClick={() => dispatch(["styles/create"])}
      />
      {shared.length > 0 && (
        <div className="style-switcher-inline-header truncate">
          {t("styles/shared", { workspace: workspace?.name ?? "" })}
        </div>
      )}
      {shared.map((style) => (
        <StyleItem
          key={style.id}
          style={style}
          event="styles/apply-workspace-style"
          menu={<WorkspaceStyleMenu id={style.id} />}
        />
      ))}
      {own.length > 0 && (
        <>
          <div className="style-switcher-inline-header">{t("styles/ready-made")}</div>
          {readyMade}
        </>
      )}
    </>
  );
};
