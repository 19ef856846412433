/*
 * Renders a link's destination as something to click, with slide links and outside addresses
 * treated differently. A slide link becomes a button that dispatches an event and lets the store's
 * handlers do the moving. Other links become an anchor that the browser opens in a new tab, while
 * an event records the click.
 */
import { t } from "components/editor/canvas/texts";
import { SvgIcon } from "components/kit/icon/views";
import { classes } from "headless/attributes";
import type { Link } from "model/links";
import type { BlockId, SlideId } from "model/types";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { ClassName, View } from "views";
import "./styles.css";

interface Props {
  readonly link: Link;
  readonly blockId: BlockId;
  /** A slide is still named, by its number alone. */
  readonly iconOnly?: boolean;
  readonly className?: ClassName;
  readonly testId?: string;
}

const SlideTarget: View<Props & { slideId: SlideId }> = ({ slideId, blockId, iconOnly, className, testId }) => {
  const { deleted, skipped, number = 0 } = useSub("slides/info", slideId);
  // Deleted is looked at before skipped, and either text replaces the number, even with iconOnly.
  const missing = (deleted && t("canvas/slide-deleted")) || (skipped && t("canvas/slide-skipped"));
  return (
    <button
      type="button"
      className={classes("link-target", className)}
      data-test-id={testId}
      onClick={() => dispatch(["links/open-slide-link", slideId, blockId])}
    >
      <SvgIcon name={deleted ? "slide-link-deleted" : "slide-link"} className="white" />
      <span>{missing || (iconOnly ? number : t("canvas/slide-number", { number }))}</span>
    </button>
  );
};

/** Says where a link leads, and goes there. */
export const LinkTarget: View<Props> = (props) => {
  const { link, iconOnly, className, testId } = props;
  // A component of its own, so that the subscription to a slide exists for slide links alone.
  if (link.kind === "slide") return <SlideTarget {...props} slideId={link.slideId} />;
  // The g flag lets one pass remove both a scheme at the front and a slash at the end: "tel:555"
  // shows as "555". Web addresses keep their scheme.
  const address = link.href.replace(/^(?:mailto|tel):|\/$/g, "");
  return (
    <a
      className={classes("link-target", className)}
      data-test-id={testId}
      href={link.href}
      target="_blank"
      rel="noreferrer nofollow"
      aria-label={iconOnly ? t("canvas/open-link") : undefined}
      onClick={() => dispatch(["links/link-clicked", link.kind === "email" ? address : link.href])}
    >
      <SvgIcon name={link.kind === "email" ? "email" : "external-link-small"} className="white" />
      {!iconOnly && <span>{address}</span>}
    </a>
  );
};
