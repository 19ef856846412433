/*
 * Checks the Transit and EDN codecs together: the same values must survive writing and reading in
 * both. Further tests fix the exact EDN spelling, carry unfamiliar forms through both codecs, and
 * compare Transit with its reference library. The last ones feed in malformed text and generated
 * data, where errors must name a place and whatever was read must stay readable.
 */
import * as edn from "lib/codec/edn";
import * as transit from "lib/codec/transit";
import reference from "transit-js";
import { describe, expect, it } from "vitest";

const A = "0b0e7c1e-5d0a-4c53-9f0e-3a1f6f1c2d01";
const B = "ff01aaaa-5d0a-4c53-9f0e-3a1f6f1c2d02";

/**
 * Every key is different, while the 700 kinds come back five or six times each, so the text has
 * both new and repeated words.
 */
const manyKeys = Object.fromEntries(Array.from({ length: 4000 }, (_, i) => [`key${i}`, { kind: `kind-${i % 700}` }]));

/**
 * Each entry is one case, named by its key. Many are near misses: texts that look like the
 * format's own marks, or ordinary words in places where keywords and UUIDs usually stand.
 */
const VALUES: Record<string, unknown> = {
  nothing: undefined,
  "a lone text": "~:not-a-keyword",
  "texts that look like marks": ["^ ", "^0", "~", "~~", "`x", "~#set", "", 'a "b" \\ \n\u0000\u2028 ü 🙂'],
  numbers: [0, -1.5, 1e21, 1e-7, 2 ** 53, Number.NaN, Number.NEGATIVE_INFINITY],
  entities: {
    entities: {
      [A]: { id: A, kind: "slide", children: [B], theme: "ocean", showSlideNumber: false },
      [B]: {
        id: B,
        type: "table",
        cells: [["", null]],
        cellStyles: { "0,1": { textAlign: "left" } },
        sourceIds: new Set([A]),
      },
    },
    entityStamps: { [A]: 5 },
  },
  "texts where keywords and UUIDs belong": {
    type: "image/svg+xml; a",
    status: "",
    id: "Intro 1",
    editorId: A.toUpperCase(),
  },
  ops: [
    { op: "set", entity: A, attribute: "autoResize", value: true },
    { op: "set", entity: A, attribute: "value-labels/font-size", value: 2, oldValue: 1 },
    { op: "set", entity: A, attribute: "styles", value: { "headline-big": { fontSize: 3 } } },
    { op: "insert-after", entity: A, attribute: "children", value: B, anchors: [A] },
  ],
  "keys that are data": {
    emails: { "Ann@x.org": { verified: true } },
    "order-seed": 1,
    "👍": 2,
    "7": 3,
    "~x": 4,
    ":a": 5,
    "header?": 6,
  },
  "a flag's name with another value": { owner: { name: "Ann" }, template: true },
  "objects by word and UUID": {
    keyspace: ["user-vspace", A],
    objects: { "user-info": { data: {} }, workspaceOrder: {}, [B]: {} },
  },
  "a message with a gap": ["badge/set-icon", undefined, { dispatchEvent: ["history/undo"] }],
  "nested sets": { slides: { [A]: new Set([{ groups: new Set([new Set([new Set([A, B])])]) }]) } },
  "more keys than the cache holds": manyKeys,
};

describe.each([
  ["Transit", transit],
  ["EDN", edn],
])("%s", (_, codec) => {
  it.each(Object.entries(VALUES))("gives back %s", (_name, value) => {
    // The strict comparison also tells a missing key from one that holds undefined, which toEqual
    // would let pass.
    expect(codec.read(codec.write(value))).toStrictEqual(value);
  });

  it("keeps a key named __proto__ from becoming the prototype", () => {
    // JSON.parse makes __proto__ an ordinary key of the object; in an object literal it would set
    // the prototype, and there would be nothing to write.
    const read = codec.read(codec.write(JSON.parse('{"__proto__": {"admin": true}}'))) as { admin?: true };
    expect(read.admin).toBeUndefined();
    expect(Object.keys(read)).toEqual(["__proto__"]);
  });
});

// The spelling depends on the place as well as the name: slideId is a UUID at the top but a text
// inside link, and type stays a text among customAttributes. Reading back alone wouldn't notice if
// both directions were wrong in the same way.
it("spells keys and values as peers expect them", () => {
  const value = {
    xStart: 1,
    autoResize: true,
    loop: true,
    theme: "dark",
    link: { slideId: A },
    slideId: A,
    formats: [{ style: "short-form" }],
    cellStyles: { "2,3": {} },
    ops: [{ entity: A, attribute: "textAlign", value: "left" }],
    customAttributes: { type: "comment-root" },
  };
  expect(edn.write(value)).toBe(
    `{:x-start 1 :auto-resize? true :loop true :theme :dark :link {:slide-id "${A}"} :slide-id #uuid "${A}" ` +
      `:formats [{:style :short-form}] :cell-styles {[2 3] {}} :ops [{:entity #uuid "${A}" :attribute :text-align :value :left}] ` +
      `:custom-attributes {:type "comment-root"}}`,
  );
});

it("writes a foreign writer's keys and values as it read them, also after the local database and Transit", () => {
  // Forms that plain data would lose: a decimal with its last zero, an integer one above 2 ** 53,
  // a symbol in a list, a vector as a key and an unknown tag.
  const text =
    `{:mood :calm :twin #uuid "${A}" :tags #{:a "b"} :camelCase 1 "plain" 2 3 4 [:a 1] 5 :odd? true :shape-1 6 ` +
    `:more (x 1.50M 9007199254740993N) :at #inst "2020-01-02T03:04:05.000Z" :p #geo/point {:x 1}}`;
  // structuredClone copies as a browser database does, keeping no class prototypes, so the forms
  // must be recognisable by their data alone.
  const stored = structuredClone(edn.read(text));
  expect(edn.write(transit.read(transit.write(stored)))).toBe(text);
});

it.each(["json", "json-verbose"] as const)("agrees with the format's own library in its %s form", (form) => {
  for (const value of [VALUES.entities, VALUES.ops, VALUES["texts that look like marks"], manyKeys]) {
    // The library reads our text and writes it anew, so one pass tests our writer against its
    // reader and our reader against its writer.
    const theirs = reference.writer(form).write(reference.reader("json").read(transit.write(value)));
    expect(transit.read(theirs)).toEqual(value);
  }
});

// Places in EDN count lines and columns from 1, and an unclosed text is reported at its opening
// quote. Places in Transit are paths of array indexes from 0, where the leading "^ " of a map
// counts: [2][1] is the second item of the map's value.
it.each([
  [edn, "{:a 1\n :b}", "a key without a value in the map at line 1, column 1"],
  [edn, "[1\n  2)", "an unexpected ) at line 2, column 4"],
  [edn, '[1 "open', "closing quote at line 1, column 4"],
  [edn, '{:id #uuid "x"}', "a bad #uuid at line 1, column 6"],
  [edn, "1 2", "more than one value at line 1, column 3"],
  [edn, "", "an unexpected end at line 1, column 1"],
  [edn, "[".repeat(100_000), "nested too deeply at line 1"],
  [transit, '["^ ","~:a",', "broken JSON at position 12"],
  [transit, "[1,<html>]", 'broken JSON at "[1,<html>]"'],
  [transit, '["^ ","~:a",[1,"^7"]]', "a reference to nothing at item [2][1]"],
  [transit, '["^ ","~:a"]', "a key without a value at the top"],
  [transit, '["~unope"]', 'a bad "~u" value at item [0]'],
  [transit, "[".repeat(3000) + "]".repeat(3000), "nested too deeply at item [0]"],
])("refuses malformed text and says where (%#)", (codec, text, message) => {
  // A text given to toThrow need only be part of the message, so the rows can leave out its
  // beginning.
  expect(() => codec.read(text)).toThrow(message);
});

// Builds random nested Transit from awkward words and heads, reads it, and writes it again both as
// ops and as an object keyed by the attributes.
it("can read again whatever it has read and written, also when an op's attribute and value end up in an entity", () => {
  const words = ["~~#", "~:rep", "u", "map", "~:entity", "~:attribute", "~:value", "~:cell-styles", "1,2", "~:kind"];
  words.push(
    "~~#map 5",
    '~~#transit/tagged ["m" "x"]',
    "~~:a",
    "~$b",
    "~Xc",
    `~u${A}`,
    "~^ ",
    "__proto__",
    "~m5",
    "~n9",
  );
  const heads = ["^ ", "^ ", "^ ", "~#cmap", "~#set", "~#list", "~#u", "~#other"];
  let seed = 1;
  function pick<Item>(items: readonly Item[]): Item | undefined {
    // A fixed seed gives the same sequence in every run, so a failure can be repeated. The
    // products stay far below 2 ** 53 and are therefore exact.
    seed = (seed * 48271) % 2147483647;
    return items[seed % items.length];
  }
  function json(depth: number): unknown {
    // Two times in three a branch ends in a word before the depth is used up, so shapes differ in
    // depth.
    if (depth === 0 || pick([true, true, false])) return pick(words);
    const [head, items] = [pick(heads), Array.from({ length: 4 }, () => json(depth - 1))];
    // A map has its keys and values in the same array as the head, here two pairs; a tagged form
    // has its content in an array of its own.
    return head === "^ " ? [head, ...items] : [head, items];
  }
  for (let round = 0; round < 1000; round++) {
    const op = () => ["^ ", "~:entity", 1, "~:attribute", json(1), "~:value", json(3)];
    const ops = transit.read(JSON.stringify([op(), op()])) as { attribute: unknown; value: unknown }[];
    // Only attributes that were read as texts can be keys of an object; the others are tested
    // within the ops alone.
    const named = ops.flatMap(({ attribute, value }) => (typeof attribute === "string" ? [[attribute, value]] : []));
    const text = transit.write([ops, Object.fromEntries(named)]);
    // The second argument shows the offending text when the reading fails.
    expect(() => transit.read(text), text).not.toThrow();
  }
});
