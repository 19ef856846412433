// The person's own slide, mirrored.
import { normalizedArea } from "lib/geometry";
import {
  canMirror,
  isMirrorAccepted,
  mirrorings,
  mirrorSlide,
} from "slide-design/layout-suggestions/pipeline/stage/enhance";
import type { Mirroring, PipelineItem, SourceRecord, Variation } from "slide-design/layout-suggestions/types";
import type { FlatSlide } from "slide-design/slides";

const SCORES = { "mirror-x": 0.2, "mirror-y": 0.1 } as const;

function variation({ slide, semantics }: SourceRecord, mirroring: Mirroring, models: readonly FlatSlide[]): Variation {
  const mirrored = mirrorSlide(slide, mirroring, semantics.decorative);
  // Strictly above 0.9 is needed: nine of ten models in the slide's theme fail, ten of eleven
  // pass. There is at least one model, since the source itself comes from the same list.
  const share = models.filter(({ theme }) => theme.id === slide.theme.id).length / models.length;
  // Areas are added up block by block, so overlapping ones count twice. Four blocks covering 0.3
  // fail the check below; a fifth block is enough to pass it.
  const covered = slide.children.reduce((sum, { frame }) => sum + normalizedArea(frame), 0);
  const checks = [
    ["template-theme", share > 0.9],
    ["busy", slide.children.length > 4 || covered > 0.4],
    ["may-mirror", canMirror(slide, mirroring)],
    ["mirror-accepted", isMirrorAccepted(slide, mirrored)],
  ] as const;
  // Keeps the names of failed checks. The variation is returned even so, and is only suggested
  // when this list is empty.
  const excludedBy = checks.filter(([, passes]) => !passes).map(([name]) => name);
  return { type: `source-${mirroring}`, score: SCORES[mirroring], slide: mirrored, excludedBy };
}

export function vary(items: readonly PipelineItem[]): readonly PipelineItem[] {
  // Rewritten sources and mirrored targets are left out, so the person's slide is mirrored as it
  // is and each model is an original.
  const plain = items.filter(({ source, target }) => !source.variant && !target.provenance);
  const source = plain[0]?.source;
  if (!source) return items;
  const models = plain.map(({ target }) => target.slide);
  // The source stands in as its own target, as no template slide is involved.
  return [
    ...items,
    ...mirrorings.map((mirroring) => ({ source, target: source, vary: variation(source, mirroring, models) })),
  ];
}
