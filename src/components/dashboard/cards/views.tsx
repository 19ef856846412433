/*
 * Draws one presentation as a card or, on phones, as a row, along with the outline shown while it
 * loads. Subscriptions supply what the entry lacks, such as whether it is being renamed or
 * dragged, and user actions leave as dispatched events. The title is the card's main link and
 * turns into a text field during renaming. Cards marked `distant` keep their frame, title and time
 * but skip the costly parts, so a long list stays cheap without losing its layout.
 */
import { editorRoute, playerRoute, readerRoute } from "api/rules/routes";
import type { DashboardEntry } from "app/dashboard/core";
import { startNavigationMeasure } from "app/services/performance";
import { Thumbnail } from "components/dashboard/cards/thumbnail";
import { dragSource } from "components/dashboard/dragging";
import { OptionsMenu, presentationMenu } from "components/dashboard/menus";
import { t } from "components/dashboard/texts";
import { showContextMenu } from "components/frame/context-menu/views";
import { IconButton } from "components/kit/controls/button/views";
import { EditableLabel } from "components/kit/controls/editable-label/views";
import { Link } from "components/kit/controls/link/views";
import { useRelativeTime } from "components/kit/hooks/time";
import { SvgIcon } from "components/kit/icon/views";
import { Tooltip } from "components/kit/overlays/popover/views";
import { Tcomp } from "components/services/l10n/views";
import { classes } from "headless/attributes";
import { focusedElement } from "headless/focus/elements";
import { windowOf } from "headless/window";
import type { DocumentId, WorkspaceId } from "model/types";
import { type DragEvent, useEffect, useRef } from "react";
import { dispatch } from "store/events";
import { readSub } from "store/subs";
import { useSub } from "store/views";
import type { View } from "views";
import "components/kit/display/card/styles.css";
import "./styles.css";

const ROW_THUMBNAIL_WIDTH = 108;
const DRAG_IMAGE_WIDTH = 144;
/**
 * Characters. A title of 37 or more also gets a `title` attribute, as the card may cut it off.
 */
const LONG_TITLE = 36;

/**
 * A name of nothing but spaces counts as untitled too.
 */
const titleOf = ({ name }: DashboardEntry) => name.trim() || t("frame/untitled");

const TemplateBadge: View<{ documentId: DocumentId }> = ({ documentId }) => {
  const published = useSub("templates/published", documentId);
  return (
    <span className={classes("presentation-template", !published && "draft")}>
      {t(published ? "card/template" : "card/draft")}
    </span>
  );
};

/** A style for the first letter would let "Select all" mark that letter, whatever the page allows. */
const ChangeTime: View<{ time: number; beginsLine: boolean }> = ({ time, beginsLine }) => {
  // The time is capitalised just where it stands first: "yesterday" becomes "Yesterday" alone, but
  // stays as it is behind a badge or a place.
  const text = useRelativeTime(time);
  return <span className="presentation-time">{beginsLine ? text.charAt(0).toUpperCase() + text.slice(1) : text}</span>;
};

/**
 * The measure starts before the navigation is dispatched, so that it covers the change of route.
 */
function present(workspaceId: WorkspaceId, documentId: DocumentId): void {
  startNavigationMeasure("presentation", { trigger: "dashboard-play" });
  dispatch(["analytics/track-event", "dashboard/presentation-played", { documentId }]);
  dispatch(["router/navigate", playerRoute(workspaceId, documentId)]);
}

/**
 * Without edit access the presentation is played. With it, a published template shows its details,
 * while a draft template opens in the editor like any other document. `readSub` is used because
 * this runs in a click, where hooks are not allowed.
 */
function open(workspaceId: WorkspaceId, { documentId, access }: DashboardEntry): void {
  const details = { source: "dashboard", via: "click" } as const;
  if (access !== "edit") present(workspaceId, documentId);
  else if (readSub("templates/published", documentId)) dispatch(["template-details/open", documentId, details]);
  else dispatch(["documents/open", { documentId, workspaceId, ...details }]);
}

/** The whole card would hide the folders that it is dragged to. */
function hangSmallCard({ currentTarget: card, dataTransfer }: DragEvent<HTMLElement>): void {
  // `currentTarget` is the inner element that carries the drag handlers, and the preview lies
  // within it.
  const preview = card.querySelector<HTMLElement>(".presentation-preview");
  if (!preview) return;
  const image = card.ownerDocument.createElement("div");
  const copy = preview.cloneNode(true) as HTMLElement;
  image.id = "single-temporary-presentation-card-drag-element";
  // The copy leaves the grid that gave it its size, so the width is fixed first and then scaled: a
  // preview of 288 px gets zoom 0.5 and appears 144 px wide.
  Object.assign(copy.style, { width: `${preview.offsetWidth}px`, zoom: DRAG_IMAGE_WIDTH / preview.offsetWidth });
  image.append(copy);
  // The image has to be in the document before `setDragImage`, since the browser pictures an
  // element as it is rendered there.
  card.ownerDocument.body.append(image);
  dataTransfer.setDragImage(image, 0, 0);
  // The browser has taken its picture when this event is over.
  windowOf(card).setTimeout(() => image.remove());
}

/**
 * Public wins over private, and the private badge appears just in lists that show places. An entry
 * that is neither gets no badge.
 */
const Badge: View<{ entry: DashboardEntry; showsPlace?: boolean }> = ({ entry, showsPlace }) => {
  const kind = entry.public ? "public" : showsPlace && entry.private && "private";
  if (!kind) return null;
  return (
    <Tooltip label={t(`card/${kind}`)} maxWidth={160}>
      <span className="presentation-badge" role="img" aria-label={t(`card/${kind}`)} data-test-id={`${kind}-badge`}>
        <SvgIcon name={kind === "public" ? "globe" : "lock-locked"} />
      </span>
    </Tooltip>
  );
};

const LocationLine: View<{ documentId: DocumentId }> = ({ documentId }) => {
  // A document without a known location gets no line at all, not an empty "in".
  const location = useSub("dashboard/document-location", documentId);
  if (!location) return null;
  return (
    <span className="presentation-breadcrumbs">
      {t("card/in")}
      <Tooltip label={t("card/go-to", { title: location.name })} placement="top">
        <Link
          className="presentation-breadcrumbs-action truncate"
          testId="presentation-breadcrumbs-action"
          route={location.route}
          draggable={false}
        >
          {location.name}
        </Link>
      </Tooltip>
    </span>
  );
};

/** Its link reaches over the whole card. */
const Title: View<{ entry: DashboardEntry; workspaceId: WorkspaceId; renaming: boolean }> = (props) => {
  const { entry, workspaceId, renaming } = props;
  const { documentId } = entry;
  const title = titleOf(entry);
  const link = useRef<HTMLAnchorElement>(null);
  // Starts with the current value, so a card that mounts outside renaming does not grab the focus.
  const wasRenaming = useRef(renaming);
  // When renaming ends, the text field goes and the focus with it. The link takes it back so that
  // the keyboard user keeps their place, but not if something else has been focused meanwhile, for
  // example by a click elsewhere.
  useEffect(() => {
    if (wasRenaming.current && link.current && !focusedElement(link.current.ownerDocument)) link.current.focus();
    wasRenaming.current = renaming;
  }, [renaming]);

  // This return must stay below the hooks, which have to run in both states.
  if (renaming) {
    return (
      <EditableLabel
        editing
        text={entry.name}
        placeholder={t("card/name")}
        onAccept={(name) => dispatch(["document/rename", documentId, name])}
        onAbort={() => dispatch(["document/stop-renaming"])}
      />
    );
  }
  // The route follows the same split by access as `open`. `draggable={false}` stops the browser
  // from dragging the link itself, so that the drag begins on the card around it.
  return (
    <Link
      ref={link}
      className="presentation-slide card-title"
      route={(entry.access === "edit" ? editorRoute : playerRoute)(workspaceId, documentId)}
      title={title.length > LONG_TITLE ? title : undefined}
      draggable={false}
      onClick={() => open(workspaceId, entry)}
    >
      {title}
    </Link>
  );
};

/**
 * Offers the same entries as the card's context menu; `via` tells the two apart. The header names
 * who shared the presentation, with dots as long as that is unknown.
 */
const CardMenu: View<{ entry: DashboardEntry }> = ({ entry }) => (
  <OptionsMenu
    name={`dashboard/more-options/${entry.documentId}`}
    className="presentation-more card-actions"
    testId="presentation-card-footer-menu"
    items={() => presentationMenu(entry, { source: "card", via: "menu" })}
    header={
      entry.shared && (
        <p className="presentation-sharer">
          <Tcomp text={t("card/shared-by")} components={{ name: <b>{entry.sharedBy ?? "..."}</b> }} />
        </p>
      )
    }
  />
);

/**
 * Shared by both kinds of card, so that the grid can swap them. The row ignores `width` and
 * `showsPlace`, having a fixed thumbnail and no line for the place.
 */
export interface CardProps {
  readonly entry: DashboardEntry;
  /** px */
  readonly width: number;
  /** Far from what is in sight: it draws neither slide nor buttons. */
  readonly distant?: boolean;
  /** In a list of several places. */
  readonly showsPlace?: boolean;
}

/**
 * The grid memoises this by deep comparison of its props. Whatever can change apart from the entry
 * therefore has to come from a subscription in here, or the card would go stale.
 */
export const PresentationCard: View<CardProps> = ({ entry, width, distant, showsPlace }) => {
  const { documentId } = entry;
  const workspaceId = useSub("workspace/current-id") ?? "";
  const renamingId = useSub("document/renaming-id");
  const dragging = useSub("dashboard/drag-item")?.id === documentId;
  const isTemplate = entry.documentType === "template";
  // While any card is being renamed none can be dragged, which leaves the pointer free to select
  // text in the field. When this is false, spreading it adds no attributes.
  const canDrag = renamingId === undefined && entry.access === "edit" && !entry.shared;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the same menu has a button in the card
    <div
      id={documentId}
      className={classes("presentation-card card", entry.shared && "presentation-card-shared")}
      data-test-id="presentation-card"
      onContextMenu={(event) =>
        showContextMenu(event, presentationMenu(entry, { source: "card", via: "context-menu" }))
      }
    >
      <div
        className={classes("presentation-card-inner", dragging && "dragging")}
        data-test-id="presentation-card-drag"
        {...(canDrag && dragSource({ type: "document", id: documentId, source: "card" }, hangSmallCard))}
      >
        <div className="presentation-preview card-preview-wrapper">
          {!distant && <Thumbnail entry={entry} width={width} />}
          {!distant && <Badge entry={entry} showsPlace={showsPlace} />}
        </div>
        <div className="presentation-footer card-footer-wrapper">
          <div className="presentation-info card-footer">
            <Title entry={entry} workspaceId={workspaceId} renaming={renamingId === documentId} />
            <div className="presentation-meta">
              {isTemplate && <TemplateBadge documentId={documentId} />}
              {showsPlace && !distant && <LocationLine documentId={documentId} />}
              {entry.updatedAt !== undefined && (
                <ChangeTime time={entry.updatedAt} beginsLine={!isTemplate && !showsPlace} />
              )}
            </div>
          </div>
          {!distant && (
            <>
              <IconButton
                name="play"
                className="presentation-actions white-bg"
                aria-label={t("action/present")}
                onClick={() => present(workspaceId, documentId)}
              />
              <CardMenu entry={entry} />
            </>
          )}
        </div>
      </div>
    </div>
  );
};

/** A row that opens the reader, for phones. */
export const ReaderCard: View<CardProps> = ({ entry, distant }) => {
  // The row leads to the reader whatever the access, unlike the card's title, which chooses
  // between editor and player.
  const route = readerRoute(useSub("workspace/current-id") ?? "", entry.documentId);
  // Each opening also closes the comments, so a panel left open in an earlier presentation does
  // not cover the next one.
  function read(): void {
    startNavigationMeasure("presentation", { trigger: "dashboard" });
    dispatch(["router/navigate", route]);
    dispatch(["reader/set-comments-open", false]);
  }
  return (
    <Link className="compact-card" testId="presentation-card" route={route} onClick={read}>
      <div className="card-preview-wrapper">{!distant && <Thumbnail entry={entry} width={ROW_THUMBNAIL_WIDTH} />}</div>
      <div className="card-footer">
        <div className="card-title">{titleOf(entry)}</div>
        <div className="presentation-meta">
          {entry.updatedAt !== undefined && <ChangeTime time={entry.updatedAt} beginsLine />}
        </div>
      </div>
    </Link>
  );
};

/**
 * Takes no size: the grid's columns and row height stretch it to the room of the card it stands
 * for.
 */
export const SkeletonCard: View = () => (
  <div className="presentation-card-skeleton">
    <div className="card-preview-wrapper slide-preview-loading" />
  </div>
);
