import { readFileSync } from "node:fs";
import { resourcePath } from "backend/settings";

/** Something that can be found. */
export interface Tagged {
  /** The words of its name. */
  readonly named: ReadonlySet<string>;
  readonly tags: ReadonlySet<string>;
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

export function tagged(name: string, tags = ""): Tagged {
  return { named: new Set(wordsOf(name)), tags: new Set(wordsOf(tags)) };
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
  const related = topics().flatMap(([typed, meant = []]) => (typed?.includes(word) ? meant : []));
  const begins = (words: ReadonlySet<string>) => [...words].some((one) => one.startsWith(word));
  return ({ named, tags }) => {
    if (named.has(word)) return 4 + 1 / named.size;
    // The first tags say what it shows, the last ones what it may stand for.
    const place = [...tags].indexOf(word);
    if (place >= 0) return 3 + 1 / (place + 2) + 0.1 / named.size;
    if (related.some((one) => named.has(one))) return 2;
    // For the word that is still being typed.
    return begins(named) ? 0.5 : 0;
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
