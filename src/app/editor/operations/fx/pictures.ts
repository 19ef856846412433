// Pictures that come as a file, an address or markup, and must be stored before a block can show them.
import { storedSlide } from "app/editor/operations/edit";
import { mediaFrame } from "app/editor/operations/media";
import { loadPicture } from "app/editor/operations/picture-source";
import { logger } from "lib/logging";
import { mediaKind } from "lib/media";
import { regFx } from "store/effects";
import { dispatch, regEventFx } from "store/events";

const log = logger("app/editor/operations/pictures");

// The caller hands over a function that turns the loaded picture into an event, so replacing and
// pasting share the loading and its alert.
regFx("editor/load-picture", async ({ source, event }) => {
  try {
    dispatch(event(await loadPicture(source)));
  } catch (error) {
    log.info("A picture didn't load", error);
    dispatch(["alerts/show", { type: "blocks/picture-failed", timeout: 8000 }]);
  }
});

// Can run twice for one request: an address is loaded first, and if that yields a file, the event
// comes back with it and goes on to the upload.
regEventFx("editor/replace-image", ({ db }, ids, source, tracking) => {
  if (!db.document || ids.length === 0) return undefined;
  if (typeof source === "string") {
    return {
      "editor/load-picture": {
        source,
        // A picture that isn't a file has its address already and is set at once, without an
        // upload.
        event: (picture) =>
          picture instanceof File
            ? ["editor/replace-image", ids, picture, tracking]
            : ["editor/set-image", ids, { url: picture.url, imageRatio: picture.width / picture.height }],
      },
    };
  }
  // Only files reach this point. The kind is judged by the file's declared type, before anything
  // is uploaded.
  if (mediaKind(source.type) !== "image") return { dispatch: ["dialog/show", "error", "not-a-picture"] };
  return {
    "asset/upload": {
      file: source,
      scope: db.document.id,
      // The ids travel with the upload, so the stored image finds its blocks whatever is selected
      // by then.
      event: (image) => ["media/place-image", image, { blockIds: ids }],
    },
    "analytics/track": ["media/uploaded", { kind: "image", action: "replace", blockId: ids[0], ...tracking }],
  };
});

regEventFx("paste/image-at", ({ db }, source, around) => {
  // Read when the paste happens, because loading takes time and another slide may be open when the
  // picture arrives.
  const slideId = storedSlide(db)?.id;
  return {
    "editor/load-picture": {
      source,
      // A file goes to the upload with the place that was asked for. A picture with an address is
      // inserted directly, in a frame worked out from its own size and that place.
      event: (picture) =>
        picture instanceof File
          ? ["media/upload-files", [picture], { frame: around, slideId }]
          : [
              "editor/insert-image",
              {
                url: picture.url,
                aspectRatio: picture.width / picture.height,
                frame: mediaFrame(picture, around),
                slideId,
                late: true,
              },
            ],
    },
  };
});
