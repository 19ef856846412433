/*
 * Keeps the open modals as a list whose last entry is on top: opening one that is already open
 * moves it there with its new props.
 */
import { regEventDbIn, slice } from "app/events";
import { closeModals, isModalOpen, type OpenModal } from "app/frame/modal/core";
import { regSub } from "store/subs";

const regEvent = regEventDbIn(slice("modals"));

regEvent("modal/open", (modals, ...[id, props = {}]) => [...closeModals(modals, id), { id, props } as OpenModal]);

regEvent("modal/close", closeModals);

regSub("modal/open", ({ select }, id) => select((db) => isModalOpen(db, id)));

regSub("modal/props", ({ select }, ...[id]) => select((db) => db.modals.find((modal) => modal.id === id)?.props));
