/*
 * Passes the asset id of "image/reload" on to `noteAssetStored`.
 */
import { noteAssetStored } from "app/media/uploads";
import { regFx } from "store/effects";
import { regEventFx } from "store/events";

regEventFx("image/reload", (_, assetId) => ({ "image/reload": assetId }));
regFx("image/reload", noteAssetStored);
