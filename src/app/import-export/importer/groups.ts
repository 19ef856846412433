// What moves as one in the file does so here.
import type { ImportedBlock } from "app/import-export/importer/pptx/types";
import { groupBy } from "lib/collections";
import { fitGroup } from "model/entities/groups";
import { wholeSlide } from "model/slide-size";
import type { Block, BlockId, Entity, GroupId, Uuid } from "model/types";

interface Stack {
  /** What the slide lists. */
  readonly top: BlockId | GroupId;
  readonly entities: readonly Entity[];
}

function groupOf(members: readonly Block[], id: GroupId): Stack {
  const { children, ...group } = fitGroup({ id, kind: "group", frame: wholeSlide, children: members });
  return { top: id, entities: [{ ...group, children: children.map((member) => member.id) }, ...children] };
}

/** Lowest first. Embedded pages can't be grouped, and leave the others loose, too. */
export function groupBlocks(blocks: readonly ImportedBlock[], newId: () => Uuid): readonly Stack[] {
  return [...groupBy(blocks, (imported) => imported.group ?? imported).values()].flatMap((imported) => {
    const members = imported.map(({ block }) => block);
    if (members.length > 1 && !members.some(({ type }) => type === "embed")) return groupOf(members, newId());
    return members.map((block) => ({ top: block.id, entities: [block] }));
  });
}
