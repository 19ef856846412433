/*
 * Puts one block into a named area of the slide and stores it as a single edit, with the content
 * laid out anew for the new frame.
 */
import { placeInArea } from "app/editor/canvas/placement";
import { fitToContent } from "app/editor/operations/dom";
import { findPlaced, isBlock, isMovable, storeChanges, storedSlide } from "app/editor/operations/edit";
import { isEndpointLine } from "model/block/core";
import { relayout } from "model/chart/core";
import { regEventDb } from "store/events";

regEventDb("editor/place-in-area", (db, ids, area) => {
  const slide = storedSlide(db);
  // Only the first id counts, and if it belongs to a group nothing happens.
  const [block] = slide ? findPlaced(slide, ids.slice(0, 1)).filter(isBlock) : [];
  // The height of a bar line's frame is its thickness.
  if (!slide || !block || !isMovable(slide, block) || isEndpointLine(block)) return db;
  const placed = placeInArea(block, area);
  // A chart is laid out again inside its new frame, other blocks are fitted to their content under
  // the slide's theme.
  const fitted = placed.type === "chart" ? relayout(placed) : fitToContent(placed, slide.theme);
  return storeChanges(db, slide, [fitted], { blockPlaced: true });
});
