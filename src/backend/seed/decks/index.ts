/*
 * Fills the backend with the sample presentations. `seedDecks` first waits for the library, since
 * some decks are built from its font and pictures, then publishes the two workspace styles and
 * stores the decks one by one. Most stories are constants that exist once their modules are
 * loaded; the others are made from the library when the list is put together.
 */
import type { Backend } from "backend/context";
import { boardMeeting } from "backend/seed/decks/board-meeting";
import { breakfast, menuStyle } from "backend/seed/decks/breakfast";
import { oldFares, yardParty } from "backend/seed/decks/discarded";
import { vesperDay } from "backend/seed/decks/house";
import { layoutSamples } from "backend/seed/decks/layout-samples";
import { libraryCar } from "backend/seed/decks/library-car";
import { liveries } from "backend/seed/decks/liveries";
import { lostProperty } from "backend/seed/decks/lost-property";
import { money } from "backend/seed/decks/money";
import { numbers } from "backend/seed/decks/numbers";
import { platformNine } from "backend/seed/decks/platform-nine";
import { posters } from "backend/seed/decks/posters";
import { prizeDraw } from "backend/seed/decks/prize-draw";
import { quietHours } from "backend/seed/decks/quiet-hours";
import { sauna } from "backend/seed/decks/sauna";
import { seasonTwo } from "backend/seed/decks/season-two";
import { stationHandbook } from "backend/seed/decks/station-handbook";
import { threeWays } from "backend/seed/decks/three-ways";
import { weeklyBriefings } from "backend/seed/decks/weekly-briefings";
import { welcomeAboard } from "backend/seed/decks/welcome-aboard";
import { winterTimetable } from "backend/seed/decks/winter-timetable";
import { fillLibrary, type Library, publishStyle } from "backend/seed/library";
import { type DeckStory, storeDeck } from "backend/seed/store-deck";

/**
 * A new deck appears only when it is listed here. `weeklyBriefings` is itself a list and is spread
 * into this one.
 */
function sampleDecks(library: Library): readonly DeckStory[] {
  return [
    seasonTwo,
    quietHours,
    boardMeeting,
    welcomeAboard,
    lostProperty,
    threeWays,
    winterTimetable,
    breakfast(library.font),
    numbers(library),
    stationHandbook,
    posters,
    prizeDraw,
    platformNine,
    liveries,
    money,
    sauna,
    libraryCar,
    yardParty,
    oldFares,
    layoutSamples(library),
    ...weeklyBriefings,
  ];
}

/** The presentations, and the library that they draw on. */
export async function seedDecks(backend: Backend): Promise<void> {
  // Everything after this needs the result, so it can't be started side by side.
  const library = await fillLibrary(backend);
  // These are the styles that carry a `workspaceStyleId`. The menu's is made here a second time,
  // with the same font and so the same ids as in the breakfast deck.
  for (const style of [vesperDay, menuStyle(library.font)]) publishStyle(backend, style);
  for (const story of sampleDecks(library)) storeDeck(backend, story);
}
