/*
 * Passes the asset id of an "image/reload" event to noteAssetStored, through an effect.
 */
import { noteAssetStored } from "app/slides/media/uploads";
import { regFx } from "store/effects";
import { regEventFx } from "store/events";

regEventFx("image/reload", (_, assetId) => ({ "image/reload": assetId }));
regFx("image/reload", noteAssetStored);
