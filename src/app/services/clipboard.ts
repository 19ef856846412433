import { t } from "app/services/l10n";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";

declare module "store/registry" {
  interface Events {
    /** Dispatched synchronously, inside a click. */
    "clipboard/copy-text": [text: string];
  }

  interface Effects {
    /** `event` follows once the text is on the clipboard; a refusal is said. */
    "clipboard/write": { readonly text: string; readonly event?: AppEvent };
  }
}

let arriving: string | undefined;

/** The text on its way to the clipboard. Who pastes at once would find the one before it there. */
export const arrivingText = (): string | undefined => arriving;

/** Only inside a click or key press. */
export async function copyText(text: string): Promise<void> {
  arriving = text;
  await navigator.clipboard.writeText(text).finally(() => {
    if (arriving === text) arriving = undefined;
  });
}

regFx("clipboard/write", ({ text, event }) =>
  copyText(text).then(
    () => event && dispatch(event),
    () => dispatch(["alerts/show", { type: "error", message: t("errors/copy-refused"), timeout: 8000 }]),
  ),
);

regEventFx("clipboard/copy-text", (_, text) => ({ "clipboard/write": { text } }));
