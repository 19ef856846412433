// Two people choose different styles for a slide in the same moment. The later one counts, but its change holds only what
// differs from the slide as its sender saw it: a table would have the letters of one style in the rows of the other.
import { isEqual } from "lib/equal";
import { Draft } from "model/entities/apply";
import { type Earlier, isPlacing, withOps } from "model/entities/group-races";
import { invertOps } from "model/entities/inverse";
import { measuredMendingOps } from "model/entities/measured";
import { Mend } from "model/entities/mending";
import { uncontestedOps } from "model/entities/replay";
import { parentsOn, staleFrames } from "model/entities/structure";
import { isStyling } from "model/entities/style-replay";
import type { EntityMap, Op, SlideEntity } from "model/types";

/** The slides that had another style by then than their sender saw. */
function staleStyles(before: EntityMap, ops: readonly Op[]) {
  return ops.filter(isStyling).flatMap(({ entity, oldValue }) => {
    const slide = before[entity];
    return slide?.kind === "slide" && !isEqual(slide.theme, oldValue) ? [{ slide, seen: oldValue }] : [];
  });
}

/** Changes of the slide's style that came in the same moment. */
interface Stylings {
  /** The ops of each, newest first. */
  readonly others: readonly (readonly Op[])[];
  /** All that the sender has seen of them. */
  readonly own: readonly Op[];
}

/** Since the last style that all had seen. Nothing where it can't be told. `seen`: the one that the sender saw last. */
function stylingsSince({ id }: SlideEntity, seen: unknown, earlier: readonly Earlier[]): Stylings | undefined {
  const others: { readonly ops: readonly Op[]; readonly from: unknown }[] = [];
  let own: readonly Op[] = [];
  let start = seen;
  for (const { ops, isOwn } of earlier) {
    const styling = ops.filter(isStyling).find(({ entity }) => entity === id);
    if (!styling) continue;
    if (!isOwn) {
      others.push({ ops, from: styling.oldValue });
    } else if (isEqual(styling.value, start)) {
      // Whoever tries several styles has seen their own ones.
      own = [...ops, ...own];
      start = styling.oldValue;
    } else {
      return undefined;
    }
    const first = others.findIndex(({ from }) => isEqual(from, start));
    if (first >= 0) return { others: others.slice(0, first + 1).map((one) => one.ops), own };
  }
  return undefined;
}

/** What takes a style back from the blocks, beside what others have done to them since. */
function withdrawingOps(now: EntityMap, styling: readonly Op[]): readonly Op[] {
  const back = invertOps(styling);
  const looks = uncontestedOps(
    now,
    back.filter((op) => !isPlacing(op)),
  );
  const placing = back.filter(isPlacing);
  const before = withOps(now, looks);
  return [...looks, ...placing, ...measuredMendingOps(before, withOps(before, placing), placing)];
}

/**
 * What lets all lie as if the sender of the ops alone had chosen a style. Nothing where no other one is left in it.
 * `unseen`: what the sender can have missed, newest first.
 */
export function styleMendingOps(
  before: EntityMap,
  after: EntityMap,
  ops: readonly Op[],
  unseen: () => Iterable<Earlier>,
): readonly Op[] | undefined {
  const stale = staleStyles(before, ops);
  if (stale.length === 0) return undefined;
  const earlier = [...unseen()];
  const withdrawn: Op[] = [];
  const chosen: Op[] = [];
  for (const { slide, seen } of stale) {
    const placed = parentsOn(before, slide);
    const onSlide = (some: readonly Op[]) => some.filter(({ op, entity }) => op === "set" && placed.has(entity));
    const { others = [], own = [] } = stylingsSince(slide, seen, earlier) ?? {};
    for (const styling of others) withdrawn.push(...withdrawingOps(withOps(before, withdrawn), onSlide(styling)));
    chosen.push(...onSlide(own));
  }
  if (withdrawn.length === 0) return undefined;
  chosen.push(...ops);
  const start = withOps(before, withdrawn);
  const restyled = withOps(start, chosen);
  // Others may have written on the slide, too.
  const measured = staleFrames(start, chosen).length > 0 ? measuredMendingOps(start, restyled, chosen) : [];
  const meant = new Draft(withOps(restyled, measured));
  const mend = new Mend(after);
  for (const { op, entity, attribute } of [...withdrawn, ...chosen, ...measured])
    if (op === "set") mend.set(entity, attribute, meant.valueFor({ entity, attribute }));
  return mend.ops;
}
