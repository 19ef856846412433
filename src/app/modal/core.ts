import type { Modals } from "store/registry";

export type ModalId = Extract<keyof Modals, string>;

export type OpenModal = { readonly [Id in ModalId]: { readonly id: Id; readonly props: Modals[Id] } }[ModalId];
