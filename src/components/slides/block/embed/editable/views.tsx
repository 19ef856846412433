/*
 * Lets an embed block be given its address and then shows the embedded page. While the block has
 * no address, EditableEmbed draws the placeholder with EmbedUrlForm inside; a submitted address is
 * dispatched to the store, and once it comes back in the block the page replaces the form. The
 * form holds only the typed text and derives the rest from it on each render.
 */
import { t } from "components/editor/canvas/texts";
import { Button } from "components/kit/controls/button/views";
import { EmbedPlaceholder, ReadOnlyEmbed } from "components/slides/block/embed/read-only/views";
import type { BlockViewProps } from "components/slides/block/types";
import { embedAddress } from "lib/media/embeds";
import { useId, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/** Hands on valid addresses only. */
export const EmbedUrlForm: View<{ onSubmit: (url: string) => void }> = ({ onSubmit }) => {
  const [text, setText] = useState("");
  const messageId = useId();
  const address = text.trim();
  const valid = embedAddress(address) !== undefined;
  return (
    <form
      className="embed-url-form"
      data-own-pointer
      onSubmit={(event) => {
        // Stops the browser from submitting the form itself, which would navigate away from the
        // editor.
        event.preventDefault();
        // Passes on the trimmed address, the same string that was checked, not the raw text.
        if (valid) onSubmit(address);
      }}
    >
      <input
        type="url"
        className="input"
        aria-label={t("canvas/embed-address")}
        aria-describedby={messageId}
        placeholder={t("canvas/embed-address")}
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      <Button type="submit" className="full action" disabled={!valid}>
        {t("canvas/embed-submit")}
      </Button>
      <p id={messageId} role="status">
        {address && !valid && t("canvas/embed-invalid")}
      </p>
    </form>
  );
};

/** Its page takes the pointer only while the block is being edited. */
export const EditableEmbed: View<BlockViewProps<"embed">> = (props) => {
  const { block } = props;
  const state = useSub("editor/block-state", block.id);
  // Stores the address first, then requests metadata for the same one. The form keeps no copy for
  // the block: it disappears when the changed block arrives through the props.
  function setAddress(url: string): void {
    dispatch(["editor/set-attributes", [block.id], { url }, { via: "input", source: "block" }]);
    dispatch(["embed/fetch-link-metadata", [block.id], url]);
  }
  // An address of nothing but spaces counts as missing, so the form stays reachable.
  if (!block.url?.trim()) {
    return (
      <EmbedPlaceholder block={block}>
        <EmbedUrlForm onSubmit={setAddress} />
      </EmbedPlaceholder>
    );
  }
  // The overlay lies over the page in every block state but "editing", and keeps the pointer from
  // it. With no state at all there is no overlay.
  return (
    <>
      <ReadOnlyEmbed {...props} />
      {state && state !== "editing" && <div className="embed-overlay" />}
    </>
  );
};
