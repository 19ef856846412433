// What views, the application menu and measures are given. The component catalogue shows such a schema as a table.

import { optional, schema, uuid } from "lib/schema";
import { between, flag, ids, number, text } from "model/specs/values";
import * as z from "zod/mini";

const button = z.object(
  optional({ onClick: z.function(), className: z.union([text, flag, z.array(z.unknown())]), children: z.unknown() }),
);

const blockView = z.object({
  block: z.object({ id: text, type: text }),
  theme: z.object({ id: text }),
  width: number,
  height: number,
  scale: number,
  slideWidth: number,
  background: flag,
  ...optional({ documentId: uuid, slideId: uuid, slideIds: ids, backgroundImage: uuid, viewScale: number }),
  ...optional({ preview: flag, presenting: flag, hidden: flag, anchorIds: flag, progressiveOff: flag }),
});

const menu = z.object({
  appName: text,
  platform: text,
  autoUpdating: flag,
  documentOpen: flag,
  editorDeletes: flag,
  onDashboard: flag,
  helpUrls: z.object({ centre: text, basics: text, whatsNew: text }),
});

const measure = z.object(
  optional({ data: z.record(text, z.unknown()), contextFn: z.function(), sampleRate: between(0, 1) }),
);

export const propsSchemas = {
  button: schema(button, "a button's props"),
  blockView: schema(blockView, "a block view's props"),
  menu: schema(menu, "the menu's state"),
  measure: schema(measure, "a measure's options"),
};
