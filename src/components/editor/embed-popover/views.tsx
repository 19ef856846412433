/*
 * Lets the user pick a provider and insert an embed by its address. The chosen provider lives in
 * the store and the typed address in the field's own state, so the text stays when the provider
 * changes. The problem is worked out anew on each draw, and that one result disables the button,
 * stops the submit and picks the message. Inserting an embed and asking for a missing provider
 * both close the popover.
 */
import { type EmbedProvider, embedProviders } from "app/editor/pickers/embed-providers";
import { t } from "app/editor/pickers/texts";
import { Button } from "components/kit/controls/button/views";
import { Link } from "components/kit/controls/link/views";
import { Category, PickerColumns } from "components/kit/layout/picker/views";
import { ProviderMark } from "components/slides/block/embed/mark";
import { embedAddress, isEmbeddableUrl } from "lib/media/embeds";
import { type FormEvent, useEffect, useId, useRef, useState } from "react";
import { dispatch } from "store/events";
import { useSub } from "store/views";
import type { View } from "views";
import "./styles.css";

/**
 * Gives the key of a text, or undefined when the address will do. The address itself is tested
 * first, so "embeds/foreign" means one that can be read but has no player. The field also looks up
 * the key with "-text" added, so a new problem needs both texts.
 */
function problemOf(url: string, needsPlayer: boolean) {
  if (!embedAddress(url)) return "embeds/invalid";
  return needsPlayer && !isEmbeddableUrl(url) ? "embeds/foreign" : undefined;
}

const AddressField: View<{ provider: EmbedProvider; needsPlayer: boolean }> = ({ provider, needsPlayer }) => {
  const [url, setUrl] = useState("");
  const input = useRef<HTMLInputElement>(null);
  // Ties the input to the message. That paragraph is drawn even when empty, so the reference holds
  // and screen readers know the status region before its text changes.
  const messageId = useId();
  const problem = problemOf(url, needsPlayer);
  // A blank field shows no message, though its problem still counts for the button.
  const told = url.trim() ? problem : undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: also when another provider is chosen
  useEffect(() => input.current?.focus(), [provider]);

  function submit(event: FormEvent): void {
    // Keeps the browser from sending the form itself and leaving the page.
    event.preventDefault();
    // The form has noValidate, which turns off the browser's own check of the address, so this
    // test decides.
    if (problem) return;
    dispatch(["editor/insert-embed", { url }]);
    dispatch(["popover/close"]);
  }

  return (
    <form className="embed-popover-form" noValidate onSubmit={submit}>
      <input
        ref={input}
        type="url"
        className="input"
        data-test-id="embed-popover-url-input"
        aria-label={t("embeds/address")}
        aria-describedby={messageId}
        placeholder={provider.placeholder}
        value={url}
        onChange={(event) => setUrl(event.target.value)}
      />
      <Button type="submit" className="action" testId="embed-popover-add-btn" disabled={problem !== undefined}>
        {t("embeds/add")}
      </Button>
      <p id={messageId} role="status">
        {told && <b>{t(told)}</b>}
        {told && t(`${told}-text`, { name: provider.name })}
      </p>
    </form>
  );
};

function requestProvider(): void {
  dispatch(["embed-popover/request-provider"]);
  dispatch(["popover/close"]);
}

export const EmbedPopover: View = () => {
  const selected = useSub("embed-popover/category");
  // A category that isn't in the map gives no provider: the sidebar stays and the column beside it
  // is empty. Only "any" takes addresses without a player.
  const provider = embedProviders.get(selected);
  return (
    <PickerColumns
      sidebar={
        <>
          {[...embedProviders].map(([key, { name }]) => (
            <Category
              key={key}
              label={name}
              icon={<ProviderMark provider={key} />}
              selected={key === selected}
              testId={`embed-popover-category-${name}`}
              onClick={() => dispatch(["embed-popover/select-category", key])}
            />
          ))}
          <p className="embed-popover-note">
            {t("embeds/missing")} <Link onClick={requestProvider}>{t("embeds/tell-us")}</Link>
          </p>
        </>
      }
    >
      {provider && (
        <div className="embed-popover">
          <b>{provider.name}</b>
          <p>{provider.text}</p>
          <div className="embed-popover-preview" aria-hidden="true">
            <div>
              <ProviderMark provider={selected} />
            </div>
          </div>
          <AddressField provider={provider} needsPlayer={selected !== "any"} />
        </div>
      )}
    </PickerColumns>
  );
};
