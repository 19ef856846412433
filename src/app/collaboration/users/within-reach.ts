import { request } from "app/services/api-client";
import type { EditorId } from "model/types";
import { useEffect, useState } from "react";
import { useSub } from "store/views";

/** Those of the candidates who may comment on the open presentation; asked once `wanted`. Without an answer: all. */
export function useWithinReach(candidates: readonly EditorId[], wanted: boolean): readonly EditorId[] | undefined {
  const documentId = useSub("document/current-id");
  const [allowed, setAllowed] = useState<readonly EditorId[]>();
  useEffect(() => {
    if (!wanted || !documentId) return;
    request({ path: "/filter-mentionable", params: { documentId, candidates } }).then(
      ({ mentionable }) => setAllowed(mentionable),
      () => setAllowed(candidates),
    );
  }, [wanted, documentId, candidates]);
  return allowed;
}
