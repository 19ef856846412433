import { readFileSync } from "node:fs";
import { resourcePath } from "backend/settings";

/** Something that can be found. */
export interface Tagged {
  /** The words of its name. */
  readonly named: ReadonlySet<string>;
  /** Single words that say as much as its name. */
  readonly otherNames: ReadonlySet<string>;
  /** How much each further word says of it, up to a half. */
  readonly tags: ReadonlyMap<string, number>;
}

const FILLERS = new Set(["a", "an", "the", "of", "and", "in", "on", "at", "to", "with", "for", "by", "is"]);

/** "cities", "boxes" and "hiking" meet "city", "box" and "hike"; a train has nothing to do with training. */
function stem(word: string): string {
  const single = word.replace(/(?<=..)ies$/, "y").replace(/(?<=..[^su])s$/, "");
  return single === "training" ? single : single.replace(/(?<=.{3})(?:ing|e)$/, "");
}

function wordsOf(text: string): readonly string[] {
  const words = text.toLowerCase().match(/[\p{L}\d]+/gu) ?? [];
  return words.filter((word) => !FILLERS.has(word)).map(stem);
}

/** The first tags say what it shows, the last ones what it may stand for; a "home run" has little to do with a home. */
export function tagged(name: string, tags: readonly string[] = [], otherNames: readonly string[] = []): Tagged {
  const weights = tags.flatMap((tag, place) =>
    wordsOf(tag).map((word, _, { length }) => [word, 0.5 / (place + 1) / length] as const),
  );
  return {
    named: new Set(wordsOf(name)),
    otherNames: new Set(otherNames.map(wordsOf).flatMap((words) => (words.length === 1 ? words : []))),
    tags: new Map(weights.reverse()),
  };
}

/** Made when it is first asked for: most runs of the backend never search. */
export function lazily<Value>(make: () => Value): () => Value {
  let made: Value | undefined;
  return () => {
    made ??= make();
    return made;
  };
}

/** Lines of "words that people type: words that pictures have". */
const topics = lazily(() =>
  readFileSync(resourcePath("pictures", "topics.txt"), "utf8")
    .trim()
    .split("\n")
    .map((line) => line.split(":").map(wordsOf)),
);

function scorer(word: string): (entry: Tagged) => number {
  const meant = topics().flatMap(([typed, pictured = []]) => (typed?.includes(word) ? pictured : []));
  const related = meant.filter((one) => one !== word);
  return ({ named, otherNames, tags }) => {
    if (named.has(word)) return 4 + 1 / named.size;
    if (otherNames.has(word)) return 4.9;
    const isRelated = related.some((one) => named.has(one) || otherNames.has(one));
    const begins = [...named].some((one) => one.startsWith(word));
    const weight = tags.get(word);
    if (weight) {
      // Balls have to do with a team, too, but less than what has more in common with it.
      const isClose = isRelated || begins || related.filter((one) => tags.has(one)).length > 1;
      return 3 + weight + 0.2 / named.size + (isClose ? 0.2 : 0);
    }
    if (isRelated) return 2;
    // For the word that is still being typed.
    return begins ? 0.5 : 0;
  };
}

const MOST_WORDS = 8;

/** The best first; equals keep their order. Without a word, all. `weight` says how welcome an entry's kind is. */
export function search<Entry extends Tagged>(
  entries: readonly Entry[],
  query: string,
  weight: (entry: Entry) => number = () => 1,
): readonly Entry[] {
  const scorers = wordsOf(query).slice(0, MOST_WORDS).map(scorer);
  if (scorers.length === 0) return query.trim() ? [] : entries;
  return entries
    .map((entry) => ({ entry, score: weight(entry) * scorers.reduce((sum, score) => sum + score(entry), 0) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)
    .map(({ entry }) => entry);
}
