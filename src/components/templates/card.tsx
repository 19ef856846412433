/*
 * Draws the card of a template: its picture, a title that opens it and, where asked for, a button
 * that uses it. The card holds whether the pointer is over it and passes that to the preview,
 * which then plays the video and times how long the pointer stays. The button follows a store
 * value that all cards share, so one creation holds back the others. An error while drawing the
 * preview or the button is caught inside the card and leaves the footer working.
 */
import { type ListedTemplate, templateCreator } from "app/templates/core";
import { lazyView } from "components/frame/page/pieces";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { ErrorCard } from "components/kit/display/error-card/views";
import { SvgIcon } from "components/kit/icon/views";
import { Lazy } from "components/kit/layout/lazy/views";
import { CreatorAvatar, CreatorLink } from "components/templates/creator";
import { t } from "components/templates/texts";
import { classes } from "headless/attributes";
import { useEventCallback } from "headless/refs";
import { ErrorBoundary } from "headless/views";
import { isPointerClick } from "lib/dom";
import { themePreviewColors } from "model/presentation/colors";
import { useEffect, useState } from "react";
import { useSub } from "store/views";
import type { RefObject, View } from "views";
import "components/kit/display/card/styles.css";
import "./styles.css";

export interface TemplateCardProps {
  readonly template: ListedTemplate;
  /** Absent: no link. */
  readonly href?: string;
  /**
   * Called from both the picture's link and the title's, with or without an href.
   */
  readonly onOpen: () => void;
  /** Absent: no button for it. */
  readonly onUse?: (via: "click" | "keyboard") => void;
  /** The pointer has stayed for 3 s. */
  readonly onPreviewed?: () => void;
  readonly showCreator?: boolean;
  readonly hideSlideCount?: boolean;
  /**
   * Handed to Lazy as its root, for the picture alone; the rest of the card renders at once.
   */
  readonly lazyRoot?: RefObject;
}

const PREVIEWED_MS = 3000;

// What draws slides is large, and most cards have a picture.
const FirstSlide = lazyView(
  async () => (await import("components/templates/picture")).FirstSlide,
  () => null,
);

/** Its media, which move under the pointer; without them, and where they don't load, its first slide. */
const Preview: View<Pick<TemplateCardProps, "template" | "onPreviewed"> & { hovered: boolean }> = (props) => {
  const { template, hovered } = props;
  // Once the image has failed, this stays set until the preview is unmounted. The poster is then
  // undefined, which drops the video and the timed report along with the image.
  const [isBroken, setBroken] = useState(false);
  const poster = isBroken ? undefined : (template.previewImage ?? template.preview);
  // template.preview can stand in for either one, so the same address may end up in both the image
  // and the video.
  const video = template.previewVideo ?? template.preview;
  const report = useEventCallback(() => props.onPreviewed?.());
  useEffect(() => {
    // Leaving clears the timer, so the time does not add up: two visits of 2 s report nothing, one
    // of 3 s does. A template without a poster is not reported either.
    if (!hovered || !poster) return;
    const timer = setTimeout(report, PREVIEWED_MS);
    return () => clearTimeout(timer);
  }, [hovered, poster, report]);
  // This return has to stay below the hooks, since isBroken can change between renders and React
  // needs the same hooks each time.
  if (!poster) return <FirstSlide template={template} />;
  // The first slide's background lies behind the image and the video until they have loaded.
  const theme = template.slides?.[0]?.theme;
  const style = theme && themePreviewColors(theme).background;
  const alt = t("template/preview-of", { name: template.name });
  // The video is mounted only under the pointer, so it starts from the beginning on each visit;
  // its poster is the image it covers, which hides the change.
  return (
    <>
      <img src={poster} alt={alt} loading="lazy" draggable={false} style={style} onError={() => setBroken(true)} />
      {hovered && video && <video src={video} poster={poster} style={style} muted playsInline loop autoPlay />}
    </>
  );
};

const UseButton: View<{ name: string; onUse: (via: "click" | "keyboard") => void }> = ({ name, onUse }) => {
  // True while a template is being created from whichever card, so isMine is needed to mark as
  // busy only the button that was pressed.
  const creating = useSub("templates/creating");
  const [isMine, setMine] = useState(false);
  // Clears the mark when creating ends, ready for a press on another card. The void keeps the
  // effect from returning a value, which React would take for a cleanup.
  useEffect(() => void (creating || setMine(false)), [creating]);
  return (
    <Button
      className="action has-icon use-template-button"
      testId="use-template-button"
      aria-label={t("template/use-named", { name })}
      aria-busy={creating && isMine}
      onClick={(event) => {
        // The button is not disabled meanwhile; presses are just ignored, so a second click cannot
        // start a second creation.
        if (creating) return;
        setMine(true);
        onUse(isPointerClick(event) ? "click" : "keyboard");
      }}
    >
      <SvgIcon name="plus-small" />
      <span>{t("template/use")}</span>
    </Button>
  );
};

export const TemplateCard: View<TemplateCardProps> = (props) => {
  const { template, href, onOpen, onUse, onPreviewed } = props;
  // Set by the whole card, so the video also plays while the pointer is over the footer.
  const [hovered, setHovered] = useState(false);
  const [failed, setFailed] = useState(false);
  // Undefined unless showCreator is set, which leaves out both the avatar and the subtitle.
  const creator = props.showCreator ? templateCreator(template) : undefined;
  // The stated count wins over the number of slides at hand. A count of 0 is still shown; only an
  // undefined one leaves the label out.
  const count = template.slideCount ?? template.slides?.length;
  const failure = () => <ErrorCard bordered>{t("kit/card-failed")}</ErrorCard>;
  // The use button lies beside the link and not in it, so pressing it does not open the template
  // too. The badge compares badgeUntil, in ms, with the time of rendering: without one the limit
  // is 0 and no badge shows, and one that runs out stays until the next render.
  return (
    <div
      className={classes("card template-card", failed && "failed")}
      data-test-id="template-card"
      data-template-id={template.id}
      data-template-name={template.name}
      data-slide-count={count}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
    >
      <div className="card-preview-wrapper">
        <ErrorBoundary fallback={failure} onError={() => setFailed(true)}>
          {/* The keyboard and screen readers have the title. */}
          <Link className="template-card-preview" href={href} onClick={onOpen} tabIndex={-1} aria-hidden>
            <Lazy className="lazy-loading-wrapper" root={props.lazyRoot}>
              <Preview {...{ template, hovered, onPreviewed }} />
            </Lazy>
          </Link>
          {onUse && <UseButton name={template.name} onUse={onUse} />}
        </ErrorBoundary>
      </div>
      <div className="card-footer-wrapper">
        {creator && <CreatorAvatar creator={creator} size="small" />}
        <div className="card-footer">
          <div className="template-card-title">
            <Link className="card-title" href={href} onClick={onOpen} title={template.name}>
              {template.name}
            </Link>
            {Date.now() < (template.badgeUntil ?? 0) && <span className="label-badge">{t("template/new")}</span>}
          </div>
          {creator && (
            <div className="card-subtitle">
              <CreatorLink creator={creator}>{creator.name}</CreatorLink>
            </div>
          )}
        </div>
        {count !== undefined && !props.hideSlideCount && (
          <span className="secondary template-card-count">{t("template/slides", { count })}</span>
        )}
      </div>
    </div>
  );
};
