/*
 * Turns the pending upload into a font family of the current workspace. A single handler builds
 * the family, clears the upload from the state and returns the events that store, announce and
 * apply it, then close the dialog.
 */
import { typeCodes } from "api/objects";
import { customFontFamily } from "app/slides/fonts/core";
import { typedUuid } from "lib/id";
import { fontCssName } from "model/text-style";
import { regEventFx } from "store/events";

regEventFx("fonts/confirm-upload", ({ db, read }) => {
  const { fontUpload, workspaces, sources } = db;
  const workspaceId = workspaces.currentId;
  // Without files or a workspace nothing changes, and the pending upload stays.
  if (!fontUpload?.files.length || !workspaceId) return undefined;
  const { familyName, files } = fontUpload;
  const id = typedUuid(typeCodes.font);
  const family = customFontFamily({ fontFamily: familyName.trim(), variants: files, uploadedAt: sources.now() });
  // `fontCssName` and the editor need the id with the family; "objects/set" takes the two
  // separately.
  const font = { ...family, id };
  const count = files.length;
  return {
    db: { ...db, fontUpload: undefined },
    "dispatch-after": [
      ["objects/set", ["workspace", workspaceId], ["font", id, family, { workspaceId }]],
      [
        "analytics/track-event",
        "font-family-uploaded",
        { files: files.map(({ name, label }) => name ?? label), count },
      ],
      ["alerts/show", { type: "fonts/uploaded", id: "fonts/uploaded", timeout: 5000, count }],
      read("page/context") === "editor" ? ["text-editor/set-font-family", { font }] : undefined,
      db.route?.name === "generate"
        ? ["template-generator/change", { font: fontCssName(font), family: font }]
        : undefined,
      ["modal/close", "font-upload"],
    ],
  };
});
