// What people have thrown away: one deck lies in the trash, and of another only the notification is left.
import {
  deck,
  group,
  type Hex,
  header,
  paragraph,
  shape,
  slide,
  sticker,
  style,
  table,
  title,
} from "backend/seed/compose";
import { vesperDay } from "backend/seed/decks/house";
import { demoFolder } from "backend/seed/folders";
import { daysAgo } from "backend/seed/time";

const garden = style("Garden", { ground: "#d7f0e0", ink: "#174a3a", accent: "#f2545b" });
/**
 * The first and third are the garden's accent and ink.
 */
const flags: readonly Hex[] = ["#f2545b", "#ffc43d", "#174a3a", "#ffffff"];

/**
 * Twelve flags of 160 px fill the width of 1920. The negative height mirrors each triangle, so it
 * hangs from the top edge with its point down at 200. The four colours repeat three times; the
 * fallback is there for the type, as the remainder always lies within the list.
 */
const bunting = Array.from({ length: 12 }, (_, index) =>
  shape("triangle", [index * 160, 200, 160, -200], flags[index % flags.length] ?? "#ffffff"),
);

/**
 * The party keeps its folder while it is in the trash, and `group` flattens the list of flags into
 * its members.
 */
export const yardParty = deck(
  "yard-party",
  {
    name: "Summer party in the yard",
    place: demoFolder("yard"),
    made: { by: "mara", at: daysAgo(45) },
    trashed: { by: "mara", at: daysAgo(3) },
  },
  [
    slide(garden, [
      group(bunting),
      title([104, 560], "Party in\nthe yard", { size: 220 }),
      paragraph([114, 920], "Saturday at noon, when everybody is awake", { size: 52 }),
      sticker("laws-of-reaction/party.png", [1340, 420, 440], 8),
    ]),
    slide(garden, [
      header("Who brings what"),
      table([110, 330], { columns: [560, 1134], rowHeight: 124, fontSize: 1.2 }, [
        ["Who", "What"],
        ["The conductors", "Salads and a long table"],
        ["The drivers", "Something to grill"],
        ["The fitters", "Something to grill it on"],
        ["The office", "Cake"],
      ]),
    ]),
  ],
);

/**
 * This one has no place. Mara is named as a follower, while Jonas both made and deleted it.
 */
export const oldFares = deck(
  "old-fares",
  {
    name: "Fares, first draft",
    made: { by: "jonas", at: daysAgo(50) },
    followers: ["mara"],
    deleted: { by: "jonas", at: daysAgo(4) },
  },
  slide(vesperDay, header("Fares", "A seat from 29, a bunk from 54")),
);
