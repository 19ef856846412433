/*
 * Reads EDN text into the tree of plain values and tagged forms that decode takes. A recursive
 * parser moves one position through the text: value looks at the next characters and picks the
 * method for them, and items calls value again for everything in brackets. Each helper moves the
 * position only past what it has matched. Errors are thrown with the line and column where the
 * trouble lies.
 */
import { keyword, MAX_DEPTH, malformed, tagged, uuid, type Wire } from "lib/codec/wire";
import { isUuid } from "lib/id";

/**
 * Commas count as blanks in EDN, and a comment runs to the end of its line. The pattern also
 * matches nothing at all, so it never fails.
 */
const BLANKS = /(?:[\s,]+|;.*)*/y;
const TOKEN = /[^\s,()[\]{}";\\]+/y;
/**
 * The long names come before the single character, or \newline would be read as \n followed by a
 * stray word.
 */
const CHARACTER = /\\(?:newline|return|space|tab|u[0-9a-fA-F]{4}|.)/y;
const NAMED_CHARACTERS: Readonly<Record<string, string>> = { newline: "\n", return: "\r", space: " ", tab: "\t" };
const WORDS = new Map<string, Wire>([
  ["nil", null],
  ["true", true],
  ["false", false],
  ["##NaN", Number.NaN],
  ["##Inf", Number.POSITIVE_INFINITY],
  ["##-Inf", Number.NEGATIVE_INFINITY],
]);

class Parser {
  private position = 0;

  constructor(private readonly text: string) {}

  whole(): Wire {
    const value = this.value(0);
    this.skipBlanks(0);
    if (this.position < this.text.length) this.fail("more than one value");
    return value;
  }

  private fail(what: string, position = this.position): never {
    const lines = this.text.slice(0, position).split("\n");
    throw malformed("EDN", what, `line ${lines.length}, column ${(lines.at(-1)?.length ?? 0) + 1}`);
  }

  private match(pattern: RegExp): string | undefined {
    // The patterns are sticky and shared, so each search has to be told where to start; they match
    // exactly there or not at all.
    pattern.lastIndex = this.position;
    const found = pattern.exec(this.text)?.[0];
    this.position += found?.length ?? 0;
    return found;
  }

  private take(literal: string): boolean {
    const there = this.text.startsWith(literal, this.position);
    if (there) this.position += literal.length;
    return there;
  }

  private skipBlanks(depth: number): void {
    // A #_ drops the whole value after it. That value is read one level deeper, so a long chain of
    // #_ meets the depth limit too.
    for (this.match(BLANKS); this.take("#_"); this.match(BLANKS)) this.value(depth + 1);
  }

  private value(depth: number): Wire {
    // Ends deep nesting with an error that names a place, before the recursion can exhaust the
    // call stack.
    if (depth > MAX_DEPTH) this.fail("nested too deeply");
    this.skipBlanks(depth);
    const start = this.position;
    if (this.take("[")) return this.items("]", depth);
    if (this.take("(")) return tagged("list", this.items(")", depth));
    if (this.take("#{")) return tagged("set", this.items("}", depth));
    if (this.take("{")) {
      const items = this.items("}", depth);
      return items.length % 2 === 0 ? tagged("map", items) : this.fail("a key without a value in the map", start);
    }
    if (this.take('"')) return this.string(start);
    const character = this.match(CHARACTER)?.slice(1);
    if (character) return tagged("c", readCharacter(character));
    const token = this.match(TOKEN);
    if (token) return this.atom(token, start, depth);
    return this.fail(start < this.text.length ? `an unexpected ${this.text[start]}` : "an unexpected end");
  }

  private items(closer: string, depth: number): Wire[] {
    const items: Wire[] = [];
    // Blanks are skipped before looking for the closer, so a comment or a dropped value may stand
    // last. A wrong closer goes to value, which reports it as unexpected.
    for (this.skipBlanks(depth); !this.take(closer); this.skipBlanks(depth)) items.push(this.value(depth + 1));
    return items;
  }

  private string(start: number): string {
    while (!this.take('"')) {
      if (this.position >= this.text.length) this.fail("a text without its closing quote", start);
      // What isn't a run of plain characters is a backslash here; skipping it with its follower
      // keeps \" from ending the text.
      if (!this.match(/[^"\\]+/y)) this.position += 2;
    }
    // EDN allows line breaks in a text; its escapes are JSON's.
    const json = this.text.slice(start, this.position).replace(/\p{Cc}/gu, (raw) => JSON.stringify(raw).slice(1, -1));
    try {
      return JSON.parse(json);
    } catch {
      return this.fail("an unknown escape in the text", start);
    }
  }

  private atom(token: string, start: number, depth: number): Wire {
    const word = WORDS.get(token);
    // Compared with undefined because null and false are proper results: nil and false would
    // otherwise go on as symbols.
    if (word !== undefined) return word;
    if (/^:./.test(token)) return keyword(token.slice(1));
    // A tag belongs to the value after it, which is read here with everything nested in it.
    if (/^#[a-z]/i.test(token))
      return withTag(token.slice(1), this.value(depth + 1)) ?? this.fail(`a bad ${token}`, start);
    // The digit is required, so that a lone + or - falls through to the symbols.
    if (/^[+-]?\d/.test(token)) return readNumber(token) ?? this.fail("a bad number", start);
    return /^[:#]/.test(token) ? this.fail(`an unexpected ${token[0]}`, start) : tagged("$", token);
  }
}

function readCharacter(name: string): string {
  // A u with four more characters is a code, so u0041 gives A; a lone u stands for itself.
  if (/^u.{4}$/.test(name)) return String.fromCharCode(Number.parseInt(name.slice(1), 16));
  return NAMED_CHARACTERS[name] ?? name;
}

function readNumber(token: string): Wire | undefined {
  if (/^[+-]?\d+N$/.test(token)) return BigInt(token.slice(0, -1));
  if (!/^[+-]?\d+(?:\.\d*)?(?:[eE][+-]?\d+)?M?$/.test(token)) return undefined;
  // A decimal with M keeps its digits as text, since a number would turn 1.50 into 1.5.
  return token.endsWith("M") ? tagged("f", token.slice(0, -1)) : Number(token);
}

function withTag(tag: string, value: Wire): Wire | undefined {
  const text = typeof value === "string" ? value : "";
  // Capital letters are accepted but not kept, so one UUID has one spelling.
  if (tag === "uuid") return isUuid(text.toLowerCase()) ? uuid(text.toLowerCase()) : undefined;
  if (tag === "inst") return Number.isNaN(Date.parse(text)) ? undefined : new Date(text);
  if (tag !== "transit/tagged") return tagged(tag, value);
  // The vector holds a tag's name and its content: ["m" "x"] becomes the form tagged m with "x"
  // inside. Missing content counts as null.
  return Array.isArray(value) && typeof value[0] === "string" ? tagged(value[0], value[1] ?? null) : undefined;
}

export function parseEdn(text: string): Wire {
  return new Parser(text).whole();
}
