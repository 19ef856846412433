// Reads two facts from the bytes of a GIF, without drawing it.

const MOST_CODES = 4096;

interface Reader {
  byte(): number;
  word(): number;
  skip(count: number): void;
  /** The data of a chain of sub-blocks. */
  chain(): readonly Uint8Array[];
}

function reader(bytes: Uint8Array): Reader {
  let at = 0;
  function byte(): number {
    const value = bytes[at++];
    if (value === undefined) throw new RangeError("The GIF ends too early");
    return value;
  }
  return {
    byte,
    word: () => byte() + 256 * byte(),
    skip(count) {
      at += count;
    },
    chain() {
      const blocks = [];
      for (let length = byte(); length > 0; length = byte()) {
        blocks.push(bytes.subarray(at, at + length));
        at += length;
      }
      return blocks;
    },
  };
}

function skipPalette(read: Reader, packed: number): void {
  if (packed & 0x80) read.skip(3 * 2 ** ((packed & 7) + 1));
}

/** Gives the next code of a width; nothing at the end of the data. */
function codeReader(blocks: readonly Uint8Array[]): (width: number) => number | undefined {
  let [block, at, bits, count] = [0, 0, 0, 0];
  return (width) => {
    while (count < width) {
      const data = blocks[block];
      if (!data) return undefined;
      bits |= (data[at++] ?? 0) << count;
      count += 8;
      if (at >= data.length) [block, at] = [block + 1, 0];
    }
    const code = bits & ((1 << width) - 1);
    bits >>= width;
    count -= width;
    return code;
  };
}

/**
 * Every longer code repeats what was shown before, so an index first appears as a code of its own: only the lengths
 * of the strings are kept, to know where the picture ends.
 */
function showsIndex(blocks: readonly Uint8Array[], codeSize: number, pixels: number, index: number): boolean {
  const next = codeReader(blocks);
  const clear = 1 << codeSize;
  const lengths = new Uint16Array(MOST_CODES).fill(1);
  let [free, width, previous, shown] = [clear + 2, codeSize + 1, 0, 0];
  while (shown < pixels) {
    const code = next(width);
    if (code === undefined || code === clear + 1) return false;
    if (code === clear) {
      [free, width, previous] = [clear + 2, codeSize + 1, 0];
      continue;
    }
    if (code === index && code < clear) return true;
    if (previous > 0 && free < MOST_CODES) lengths[free++] = previous + 1;
    if (free === 1 << width && width < 12) width += 1;
    previous = lengths[code] ?? 1;
    shown += previous;
  }
  return false;
}

function walk(read: Reader) {
  read.skip(10);
  const screen = read.byte();
  read.skip(2);
  skipPalette(read, screen);
  let clearIndex: number | undefined;
  let transparent: boolean | undefined;
  for (;;) {
    const kind = read.byte();
    if (kind === 0x21) {
      const label = read.byte();
      const [control] = read.chain();
      if (label === 0xf9) clearIndex = (control?.[0] ?? 0) & 1 ? control?.[3] : undefined;
    } else if (kind === 0x2c) {
      if (transparent !== undefined) return { animated: true, transparent };
      read.skip(4);
      const pixels = read.word() * read.word();
      skipPalette(read, read.byte());
      const codeSize = read.byte();
      const data = read.chain();
      transparent = clearIndex !== undefined && codeSize < 12 && showsIndex(data, codeSize, pixels, clearIndex);
    } else return kind === 0x3b && transparent !== undefined ? { animated: false, transparent } : undefined;
  }
}

/** transparent: the first picture shows its transparent colour. Nothing for other files, and for GIFs that can't be read. */
export function inspectGif(
  bytes: Uint8Array,
): { readonly animated: boolean; readonly transparent: boolean } | undefined {
  if (!/^GIF8[79]a$/.test(String.fromCharCode(...bytes.subarray(0, 6)))) return undefined;
  // Some writers leave the trailer out.
  const whole = new Uint8Array(bytes.length + 1).fill(0x3b, -1);
  whole.set(bytes);
  try {
    return walk(reader(whole));
  } catch {
    return undefined;
  }
}
