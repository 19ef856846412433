import type { AppState } from "app/state";
import { isWaitedFor } from "store/areas";
import type { Modals } from "store/registry";

export type ModalId = Extract<keyof Modals, string>;

export type OpenModal = { readonly [Id in ModalId]: { readonly id: Id; readonly props: Modals[Id] } }[ModalId];

/** For event handlers; views take the subscription "modal/open". */
export function isModalOpen(state: AppState, id: ModalId): boolean {
  return state.modals.some((modal) => modal.id === id);
}

/** Something over the page waits for an answer: what opens now would lie beneath it. A modal without its view covers nothing. */
export function isAsking({ modals, question, errorDialogs }: AppState): boolean {
  return modals.some(({ id }) => !isWaitedFor(id)) || question !== undefined || errorDialogs.length > 0;
}

/** Without that modal, without an id the one on top. */
export function closeModals(modals: readonly OpenModal[], which?: ModalId | "all"): readonly OpenModal[] {
  const id = which ?? modals.at(-1)?.id;
  const rest = id === "all" ? [] : modals.filter((modal) => modal.id !== id);
  return rest.length === modals.length ? modals : rest;
}
