// One entry for each area. Its file in "modules/areas" imports all that registers its handlers and views.
import "modules/areas/ground";
import { type Area, declareAreas } from "store/areas";

const areas = {
  dashboard: {
    load: () => import("modules/areas/dashboard"),
    names: [],
  },
  editor: {
    load: () => import("modules/areas/editor"),
    names: [
      "editor/",
      "interaction/",
      "canvas/",
      "swap/",
      "layers/",
      "links/",
      "arrange/",
      "paste/",
      "clipboard/paste",
      "slides/copy",
      "slides/cut",
    ],
  },
  media: {
    load: () => import("modules/areas/media"),
    names: [],
  },
  presenting: {
    load: () => import("modules/areas/presenting"),
    names: [],
  },
  text: {
    load: () => import("modules/areas/text"),
    names: ["text-editor/", "speaker-notes/"],
  },
} satisfies Record<string, Area>;

declare module "store/areas" {
  interface Areas extends Record<keyof typeof areas, true> {}
}

declareAreas(areas);
