/*
 * Renders a section with a headline row and, if there are children, a body below it. The click
 * handler sits on the whole row, and clicks on the title reach it by bubbling, so it runs once for
 * each.
 */
import { t } from "app/services/l10n";
import { SvgIcon } from "components/kit/icon/views";
import { Popover, TooltipContent } from "components/kit/overlays/popover/hint";
import { attributes, classes } from "headless/attributes";
import { Tag } from "headless/tag";
import type { Attributes, Children, View } from "views";
import "./styles.css";

/**
 * The HTML `title` attribute is left out because here the title is content to render, not tooltip
 * text.
 */
interface PanelItemProps extends Omit<Attributes, "title"> {
  readonly title: Children;
  readonly icon?: Children;
  /** After the title. */
  readonly button?: Children;
  /** Behind an info sign. */
  readonly info?: { readonly title: Children; readonly shortcut?: string };
  readonly altTitle?: boolean;
  /**
   * Clicks inside `button` bubble up to this too; a control there that mustn't trigger it has to
   * stop the event itself, as the info button does. Without a handler the title isn't rendered as
   * a button.
   */
  readonly onHeadlineClick?: () => void;
  readonly headlineClassName?: string;
}

/** Headline with its content below. */
export const PanelItem: View<PanelItemProps> = (props) => {
  // What is taken out here stays off the section element; the remaining attributes, such as an id,
  // go to the section and not to the headline.
  const { title, icon, button, info, altTitle, onHeadlineClick, headlineClassName, children, ...rest } = props;
  return (
    <section {...attributes(rest, "panel-section panel-item")}>
      <div role="none" className={classes("panel-title", headlineClassName)} onClick={() => onHeadlineClick?.()}>
        {/* As a button it gives the keyboard the headline's click. */}
        <Tag
          {...(onHeadlineClick && { as: "button", type: "button" })}
          className={["panel-item-title", altTitle && "alt"]}
        >
          {icon}
          <span className="truncate">{title}</span>
        </Tag>
        {button}
        {info && (
          <Popover
            placement="top"
            hideOnClick={false}
            content={<TooltipContent label={info.title} shortcut={info.shortcut} />}
          >
            <button
              type="button"
              className="panel-item-info"
              aria-label={t("kit/about")}
              onClick={(event) => event.stopPropagation()}
            >
              <SvgIcon name="info" size="small" className="grey panel-item-headline-hint" />
            </button>
          </Popover>
        )}
      </div>
      {children && <div className="panel-item-body">{children}</div>}
    </section>
  );
};
