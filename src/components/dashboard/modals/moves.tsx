/*
 * Carries a person through moving a document or folder within the workspace: choosing a place,
 * confirming a change of audience, and learning that a move failed for want of a connection. The
 * first dialog only requests a move, whereas the confirmation dispatches the move itself. Both
 * look up the moved thing in the store on every render and close with an alert once it is gone.
 * What may go where is asked of the move rules with the state of the moment.
 */
import type { DashboardEntry, DragItem, FolderNode } from "app/dashboard/core";
import { allowedPlace, audienceOf, isSeenByOthers, moveNow } from "app/dashboard/moves/core";
import { holderOf, locationOfPlace } from "app/dashboard/places";
import { choiceLabel, PlaceList, useChoice, whereOf } from "components/dashboard/folder-picker/views";
import { CancelButton, close, NotificationStatus } from "components/dashboard/modals/pieces";
import { t } from "components/dashboard/modals/texts";
import { Button } from "components/kit/controls/button/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { walkRows } from "components/kit/overlays/popover/menu-keys";
import { Tcomp } from "components/services/l10n/views";
import { type KeyboardEvent, useEffect, useRef, useState } from "react";
import { dispatch } from "store/events";
import type { Modals } from "store/registry";
import { getState } from "store/state";
import { useSub } from "store/views";
import type { View } from "views";

const CONFIRMATION = "dashboard/move-confirmation-modal";
const OFFLINE = "dashboard/offline-move-modal";

type MoveModalId = "dashboard/move-presentation-modal" | "dashboard/move-folder-modal";

/** A colleague may delete or take it while the dialog is open. */
function useThing(id: MoveModalId | typeof CONFIRMATION, item: DragItem): DashboardEntry | FolderNode | undefined {
  // Both lookups run for either type of item, since hooks can't be conditional; a folder found
  // under the id wins. A document in the trash still has an entry, so its location is checked to
  // count it as gone.
  const entry = useSub("dashboard/document-entry", item.id);
  const inTrash = useSub("dashboard/document-location", item.id)?.kind === "trash";
  const thing = useSub("dashboard/folder", item.id) ?? (inTrash ? undefined : entry);
  const isGone = thing === undefined;
  // Closing and alerting are side effects, so they wait for the effect; meanwhile the callers
  // render nothing.
  useEffect(() => {
    if (!isGone) return;
    close(id);
    dispatch(["alerts/show", { type: "error", message: t("move/gone"), timeout: 8000 }]);
  }, [isGone, id]);
  return thing;
}

const MoveDialog: View<{ id: MoveModalId; item: DragItem }> = ({ id, item }) => {
  const thing = useThing(id, item);
  const current = thing && holderOf(thing);
  // Starts at the place that holds the thing now, until another is chosen.
  const [selected = current, select] = useState<string>();
  const choice = useChoice(selected);
  const places = useRef<HTMLDivElement>(null);
  // Puts the focus on the highlighted place once, after the first render, so that the arrow keys
  // and Enter work without a click.
  useEffect(() => places.current?.querySelector<HTMLElement>(".highlight")?.focus(), []);
  if (!thing) return null;
  const isFolder = thing.entryType === "folder";
  // Reads the state directly instead of subscribing, so the answer is as fresh as the last render.
  const isAllowed = (where: string) => allowedPlace(getState(), item, where) !== undefined;
  const canMove = selected !== undefined && isAllowed(selected);

  function submit(): void {
    close(id);
    if (selected) dispatch(["dashboard/request-move", item, selected]);
  }

  /** Enter chooses a place, and on the chosen one moves there. */
  function onKeyDown(event: KeyboardEvent<HTMLElement>): void {
    // Enter on a place that isn't highlighted falls through; if walkRows doesn't take the key
    // either, the browser clicks the focused button, which selects it. A second Enter then finds
    // it highlighted and moves.
    if (event.key === "Enter" && canMove && (event.target as Element).matches(".highlight")) submit();
    else if (!walkRows(event.currentTarget, event.key)) return;
    // Reached only for handled keys. Without it, Enter would also click the button and the arrows
    // could scroll the list.
    event.preventDefault();
  }

  // The button names the destination only once it differs from the current place; before that it
  // reads just “Move”.
  const footer = (
    <Button className="full action big ellipsis" testId="modal-submit-button" disabled={!canMove} onClick={submit}>
      <span className="truncate">
        {choice && selected !== current ? t("move/to", { folder_title: choiceLabel(choice) }) : t("move/confirm")}
      </span>
    </Button>
  );
  // A folder is offered only the space it is in, and each place it can't enter gives a reason,
  // except the one it is in already. Documents get all spaces and no reasons, but the button stays
  // disabled for a place that isn't allowed.
  return (
    <Modal
      id={id}
      width={360}
      dim="light"
      title={t(isFolder ? "move/folder-title" : "move/presentation-title")}
      footer={footer}
    >
      {thing.access !== "edit" && <NotificationStatus kind="info">{t("move/view-only")}</NotificationStatus>}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys walk the buttons inside */}
      <div ref={places} className="move-presentation-modal-folders-container" onKeyDown={onKeyDown}>
        <PlaceList
          spaces={isFolder ? [thing.space] : undefined}
          selected={selected}
          current={current}
          refusal={(where) =>
            isFolder && where !== current && !isAllowed(where) ? t("move/folder-refused") : undefined
          }
          onSelect={(chosen) => select(whereOf(chosen))}
        />
      </div>
    </Modal>
  );
};

const MoveConfirmation: View<Modals[typeof CONFIRMATION]> = ({ item, to, via }) => {
  const thing = useThing(CONFIRMATION, item);
  const workspace = useSub("workspace/current");
  if (!thing) return null;
  const audience = audienceOf(getState(), to);
  // An audience that isn't a string stands for the people of a folder. The result completes the
  // key of the title, so each string audienceOf can return needs its own “move/question-” and
  // “move/text-” entries.
  const kind = typeof audience === "string" ? audience : "folder";
  // When nobody else sees the thing yet, nobody can lose sight of it, so the text leaves that
  // warning out. A private document going to a shared folder gets “move/question-folder” as title
  // and “move/text-folder-from-self” as text; one that others see gets “move/text-folder”.
  const text = kind === "folder" && !isSeenByOthers(getState(), thing) ? "folder-from-self" : kind;
  // A name of nothing but spaces is shown as untitled.
  const components = {
    title: <b>{thing.name.trim() || t("frame/untitled")}</b>,
    place: <b>{locationOfPlace(getState(), to).name}</b>,
    workspace: <b>{workspace?.name}</b>,
  };

  function confirm(): void {
    dispatch(moveNow(item, to, via));
    close(CONFIRMATION);
  }

  const footer = (
    <>
      <CancelButton id={CONFIRMATION} className="full" />
      <Button className="big full action" testId="move-confirm-button" onClick={confirm}>
        {t("move/confirm")}
      </Button>
    </>
  );
  return (
    <Modal id={CONFIRMATION} width={396} dim="light" title={t(`move/question-${kind}`)} footer={footer}>
      <p className="modal-text">
        <Tcomp text={t(`move/text-${text}`)} components={components} />
      </p>
    </Modal>
  );
};

/** What a move within the workspace can open. */
export const MoveModals: View = () => {
  const presentation = useModalProps("dashboard/move-presentation-modal");
  const folder = useModalProps("dashboard/move-folder-modal");
  const confirmation = useModalProps(CONFIRMATION);
  // The dialogs with props mount only while these exist, so each opening starts with a fresh
  // selection. The offline notice needs no props and is told apart by its id alone.
  return (
    <>
      {presentation && (
        <MoveDialog
          id="dashboard/move-presentation-modal"
          item={{ type: "document", id: presentation.documentId, source: presentation.source ?? "move-modal" }}
        />
      )}
      {folder && (
        <MoveDialog
          id="dashboard/move-folder-modal"
          item={{ type: "folder", id: folder.folderId, source: folder.source ?? "move-modal" }}
        />
      )}
      {confirmation && <MoveConfirmation {...confirmation} />}
      <Modal
        id={OFFLINE}
        width={396}
        dim="light"
        title={t("move/offline-title")}
        footer={<CancelButton id={OFFLINE} className="full" label={t("common/close")} />}
      >
        <p className="modal-text">{t("move/offline-text")}</p>
      </Modal>
    </>
  );
};
