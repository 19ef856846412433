/*
 * Holds the three modals around making a template: naming a new one, naming one converted from a
 * document, and the choice of where to go once it exists. TemplateDialogs mounts a modal only
 * while the store holds props for it. The first two share one name form and differ in default
 * name, texts and the event they dispatch. The store does the making, and the form learns of its
 * progress through "templates/creating".
 */
import { hasRight } from "api/rules/workspace";
import { Button, IconButton } from "components/kit/controls/button/views";
import { SvgIcon } from "components/kit/icon/views";
import { Modal, useModalProps } from "components/kit/overlays/modal/views";
import { t } from "components/templates/texts";
import { normalizeTitle } from "lib/text/format";
import { type SyntheticEvent, useEffect, useId, useRef, useState } from "react";
import { dispatch } from "store/events";
import type { AppEvent, Modals } from "store/registry";
import { useSub } from "store/views";
import type { Children, View } from "views";
import "./styles.css";

const WIDTH = 350;
/**
 * Limits the raw text in the field; normalizing and trimming come after it.
 */
const MAX_LENGTH = 255;

interface NameDialogProps {
  readonly defaultName: string;
  readonly buttonLabel: string;
  /** Below the field. */
  readonly description?: Children;
  /**
   * Called with the normalized and trimmed name, and not at all while that is empty.
   */
  readonly onSubmit: (name: string) => void;
}

/** Asks for a name and hands it on trimmed; waits while the template is being made. */
export const CreateTemplateDialog: View<NameDialogProps> = ({ defaultName, buttonLabel, description, onSubmit }) => {
  // The default counts at mount only. If it changes later, as when a document's title arrives
  // late, the field keeps its text.
  const [text, setText] = useState(defaultName);
  const id = useId();
  const input = useRef<HTMLInputElement>(null);
  const creating = useSub("templates/creating");
  // The third argument says whether the template is the person's own. One that is about to be made
  // is, so it is true here.
  const mayMake = hasRight(useSub("workspace/current")?.role, "manage-templates", true);
  // Derived on each render rather than stored, so the field shows the text as typed while the
  // button and the submit go by the cleaned name.
  const name = normalizeTitle(text).trim();
  // Selecting the default name lets the first key typed replace it. The empty dependency list
  // keeps this to the mount; otherwise each change would select the text again under the person's
  // hands.
  useEffect(() => {
    input.current?.focus();
    input.current?.select();
  }, []);

  // Runs for the button and for Enter in the field. Preventing the default keeps the browser from
  // sending the form and loading a page. The conditions are checked again here because `creating`
  // only marks the button busy and is not part of its `disabled`, so this line is what holds back
  // a second submit.
  function submit(event: SyntheticEvent): void {
    event.preventDefault();
    if (name && mayMake && !creating) onSubmit(name);
  }

  return (
    <form className="template-dialog" onSubmit={submit}>
      <p>{t("dialog/about")}</p>
      <div>
        <label className="field-label" htmlFor={id}>
          {t("dialog/name")}
        </label>
        <input
          ref={input}
          id={id}
          className="input big"
          data-test-id="template-name-input"
          placeholder={t("dialog/placeholder")}
          autoComplete="off"
          maxLength={MAX_LENGTH}
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        {description && <p className="secondary">{description}</p>}
      </div>
      <Button type="submit" className="action big full" disabled={!name || !mayMake} aria-busy={creating}>
        {buttonLabel}
      </Button>
    </form>
  );
};

/**
 * The modal's props are nothing but tracking data, so they go whole into the event.
 */
const CreateModal: View<Modals["create-template"]> = (tracking) => (
  <Modal id="create-template" width={WIDTH} dim="light" title={t("dialog/create-title")}>
    <CreateTemplateDialog
      defaultName={t("dialog/default-name")}
      buttonLabel={t("dialog/create")}
      onSubmit={(name) => dispatch(["templates/create-template", name, tracking])}
    />
  </Modal>
);

/**
 * Takes the document's id out of the props; what remains is tracking data for the event.
 */
const ConvertModal: View<Modals["convert-template"]> = ({ documentId, ...tracking }) => {
  // The name in the dashboard's list comes first, then the open document's title, then the default
  // text. They are joined with `||`, so an empty name falls through too: "" in the list and "Plan"
  // as title gives "Plan".
  const listed = useSub("dashboard/document-entry", documentId)?.name;
  const title = useSub("document/title", documentId);
  return (
    <Modal id="convert-template" width={WIDTH} dim="light" title={t("dialog/convert")}>
      <CreateTemplateDialog
        defaultName={listed || title || t("dialog/default-name")}
        buttonLabel={t("dialog/convert")}
        description={t("dialog/convert-description")}
        onSubmit={(name) => dispatch(["templates/convert", { documentId, name }, tracking])}
      />
    </Modal>
  );
};

/**
 * Offers the library's templates folder or the new document; the icon button just closes.
 */
const CreatedModal: View<Modals["template-created"]> = ({ documentId }) => {
  const workspaceId = useSub("workspace/current-id") ?? "";
  const source = "template-created";
  // Closes the modal first, then dispatches the given events in their order. Called with none, it
  // only closes.
  function closeAnd(...events: readonly AppEvent[]): void {
    dispatch(["modal/close", "template-created"]);
    for (const event of events) dispatch(event);
  }
  // Navigation comes before the tracking event, and both carry on after the modal has been told to
  // close.
  const viewTemplates = () =>
    closeAnd(
      ["router/navigate", { name: "library", params: { workspaceId, libraryFolderKey: "templates" } }],
      ["analytics/track-event", "library/opened", { folder: "templates", source }],
    );
  return (
    <Modal id="template-created" width={WIDTH} dim="light" className="template-created">
      <div className="template-dialog">
        <SvgIcon name="save-template" className="action" />
        <h2 id="template-created-title">{t("dialog/created")}</h2>
        <div className="template-dialog-buttons">
          <Button className="big full" onClick={viewTemplates}>
            {t("dialog/view-templates")}
          </Button>
          <Button
            className="action big full"
            onClick={() => closeAnd(["documents/open", { documentId, workspaceId, source }])}
          >
            {t("dialog/open")}
          </Button>
        </div>
      </div>
      <IconButton name="revoke" aria-label={t("common/close")} onClick={() => closeAnd()} />
    </Modal>
  );
};

/**
 * A modal whose props are gone is unmounted, so its form starts from the default name when it
 * opens again.
 */
export const TemplateDialogs: View = () => {
  const create = useModalProps("create-template");
  const convert = useModalProps("convert-template");
  const created = useModalProps("template-created");
  return (
    <>
      {create && <CreateModal {...create} />}
      {convert && <ConvertModal {...convert} />}
      {created && <CreatedModal {...created} />}
    </>
  );
};
