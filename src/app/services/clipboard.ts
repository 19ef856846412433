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

/** Only inside a click or key press. */
export async function copyText(text: string): Promise<void> {
  await navigator.clipboard.writeText(text);
}

regFx("clipboard/write", ({ text, event }) =>
  copyText(text).then(
    () => event && dispatch(event),
    () => dispatch(["alerts/show", { type: "error", message: t("errors/copy-refused"), timeout: 8000 }]),
  ),
);

regEventFx("clipboard/copy-text", (_, text) => ({ "clipboard/write": { text } }));
