import type { AppState } from "app/state";
import type { Entity, EntityMap, SlideId } from "model/types";

/** What of a slide has another place or size once it has the style that it has in `after`. */
type PlacesInStyle = (db: AppState, before: EntityMap, after: EntityMap, id: SlideId) => readonly Entity[] | undefined;

let known: PlacesInStyle = () => undefined;

/** Styles come to the page when they are first used, and no step can take one back before that. */
export function providePlacesInStyle(places: PlacesInStyle): void {
  known = places;
}

export const placesInStyle: PlacesInStyle = (...args) => known(...args);
