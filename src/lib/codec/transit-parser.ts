/*
 * Reads Transit JSON into wire values. `JSON.parse` does the syntax; `Parser` then walks the
 * result, with `value` choosing by JSON type, `scalar` decoding strings and `array` telling
 * vectors, maps and tagged values apart. The walk has to follow the order of the text, because
 * names enter a shared cache as they are met and later references count on their positions. Depth
 * and the length of repeated names are held within `Limits`.
 */
import { CACHE_SIZE, cacheIndex, isCacheable, MAP_MARK } from "lib/codec/transit-cache";
import { MAX_DEPTH, malformed, tagged, uuid, type Wire } from "lib/codec/wire";
import { errorMessage } from "lib/error";
import { isUuid } from "lib/id";

const validDate = (date: Date) => (Number.isNaN(date.getTime()) ? undefined : date);
const integer = (text: string) => (/^-?\d+$/.test(text) ? BigInt(text) : undefined);

/** By the character after "~"; nothing: the text doesn't fit it. */
const SCALARS: Readonly<Record<string, (text: string) => Wire | undefined>> = {
  _: () => null,
  "?": (text) => text === "t",
  // Beyond the safe integers a number would lose digits: "9007199254740993" becomes a bigint.
  // Empty text is ruled out first, since `Number` makes 0 of it.
  i: (text) => (text && Number.isSafeInteger(Number(text)) ? Number(text) : integer(text)),
  n: integer,
  d: (text) => (text && Number.isFinite(Number(text)) ? Number(text) : undefined),
  z: (text) => (/^(?:NaN|-?INF)$/.test(text) ? Number(text.replace("INF", "Infinity")) : undefined),
  u: (text) => (isUuid(text.toLowerCase()) ? uuid(text.toLowerCase()) : undefined),
  m: (text) => validDate(new Date(Number(text))),
  t: (text) => validDate(new Date(text)),
};

export interface Limits {
  readonly depth: number;
  /** Of all that references to earlier names stand for. */
  readonly repeatedLength: number;
}

class Parser {
  private cache: string[] = [];
  /**
   * The index at each level down to the item being read. Its length is the depth, and `fail`
   * prints it as the location.
   */
  private readonly path: number[] = [];
  private repeatedLength = 0;

  constructor(private readonly limits: Limits) {}

  value(json: unknown, asKey = false): Wire {
    if (typeof json === "string") return this.scalar(this.uncached(json, asKey));
    if (Array.isArray(json)) return this.array(json);
    if (typeof json !== "object" || json === null) return json as Wire;
    // The verbose form: a tagged value is an object with one key, any other object a map.
    const items = Object.entries(json).flat();
    // Both take the compact form, so that `array` does the rest: an object with "a" at 1 becomes
    // the map mark, "a", 1. Flattening goes one level deep and leaves values that are arrays
    // whole.
    return this.array(items.length === 2 && items[0].startsWith("~#") ? items : [MAP_MARK, ...items]);
  }

  private fail(what: string): never {
    throw malformed("Transit", what, this.path.length ? `item [${this.path.join("][")}]` : "the top");
  }

  /** Until `path.pop()`. Thousands of items are read in a row: a function for each would cost more than the reading. */
  private enter(index: number): void {
    if (this.path.push(index) > this.limits.depth) this.fail("nested too deeply");
  }

  private uncached(text: string, asKey: boolean): string {
    if (text.startsWith("^")) return this.repeated(text);
    if (isCacheable(text, asKey)) {
      // `printTransit` empties its table at the same size, so both sides start counting from 0 at
      // the same name.
      if (this.cache.length === CACHE_SIZE) this.cache = [];
      this.cache.push(text);
    }
    return text;
  }

  private repeated(reference: string): string {
    const text = this.cache[cacheIndex(reference)] ?? this.fail("a reference to nothing");
    // Ten references to a name of 1000 characters add 10000 here, though each takes two or three
    // characters in the text.
    this.repeatedLength += text.length;
    return this.repeatedLength > this.limits.repeatedLength ? this.fail("too many references to long names") : text;
  }

  private scalar(text: string): Wire {
    if (!text.startsWith("~")) return text;
    const tag = text.charAt(1);
    if (tag === "" || tag === "#") this.fail("a tag without a value");
    // The first "~" is an escape: "~~a" stands for "~a", and "~^a" for "^a".
    if ("~^`".includes(tag)) return text.slice(1);
    const read = SCALARS[tag];
    // A character without a reader is kept as a tag, which is how keywords and symbols come
    // through. Readers answer undefined for bad text, as null is the proper value of "~_".
    const value = read ? read(text.slice(2)) : tagged(tag, text.slice(2));
    return value === undefined ? this.fail(`a bad "~${tag}" value`) : value;
  }

  private array(json: readonly unknown[]): Wire {
    const [first] = json;
    const isMap = first === MAP_MARK;
    // The first string may be a reference to a tag, so it is looked up before the kind of array is
    // known. The loop then uses the result, because a second lookup would put the name into the
    // cache twice and shift later references.
    const head = isMap || typeof first !== "string" ? undefined : this.head(first);
    const isTag = json.length === 2 && head?.startsWith("~#");
    const items: Wire[] = [];
    for (let index = isMap || isTag ? 1 : 0; index < json.length; index++) {
      this.enter(index);
      // The mark is at index 0, so a map's keys are at the odd indexes.
      items.push(index === 0 && head ? this.scalar(head) : this.value(json[index], isMap && index % 2 === 1));
      this.path.pop();
    }
    if (isMap) return this.map(items);
    return isTag && head ? this.withTag(head.slice(2), items[0] ?? null) : items;
  }

  /** It may be a tag, which only its text tells. */
  private head(first: string): string {
    this.enter(0);
    const text = this.uncached(first, false);
    this.path.pop();
    return text;
  }

  private map(items: readonly Wire[]): Wire {
    return items.length % 2 === 0 ? tagged("map", items) : this.fail("a key without a value");
  }

  private withTag(tag: string, rep: Wire): Wire {
    // The quote tag wraps a scalar that stands alone at the top.
    if (tag === "'") return rep;
    // The long spelling of a scalar goes through the same checks as the short one.
    if (tag.length === 1 && typeof rep === "string") return this.scalar(`~${tag}${rep}`);
    if (!["cmap", "map", "set", "list"].includes(tag)) return tagged(tag, rep);
    if (!Array.isArray(rep)) this.fail(`a ${tag} without items`);
    return tag.endsWith("map") ? this.map(rep) : tagged(tag, rep);
  }
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    const message = errorMessage(error);
    // The location can be had from the engine's message alone, whose wording varies. Text that
    // ends too early is placed at its length; failing that, the quoted excerpt serves.
    const position = /position (\d+)/.exec(message)?.[1] ?? (/end of/i.test(message) ? text.length : undefined);
    const excerpt = /, (?:\.\.\.)?(".*")(?:\.\.\.)? is not/s.exec(message)?.[1] ?? "the start";
    throw malformed("Transit", "broken JSON", position === undefined ? excerpt : `position ${position}`);
  }
}

export function parseTransit(text: string, limits: Limits = { depth: MAX_DEPTH, repeatedLength: Infinity }): Wire {
  // The cache and the path belong to one text, hence a new parser for each.
  return new Parser(limits).value(parseJson(text));
}
