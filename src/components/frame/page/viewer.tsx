import { lazyView } from "components/frame/page/pieces";
import { loadAreas } from "store/areas";

/** The reader, for a page of another area whose document can only be read. */
export const LazyViewer = lazyView(async () => {
  await loadAreas(["presenting", "talk"]);
  return (await import("components/presenting/routes")).ReaderPage;
});
