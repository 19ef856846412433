import type { ObjectId } from "api/ids";
import { isLive, type Keyspace } from "api/objects";
import { fetchObject } from "app/documents/objects/fx";
import { useEventCallback } from "headless/refs";
import { useRemoteData } from "headless/remote-data";
import type { ResolvedSlide } from "model/types";
import { useEffect, useState } from "react";
import { useSub } from "store/views";
import type { Children, View } from "views";

/**
 * Loads a presentation's first slide, again whenever it changes, and lets the caller draw it.
 * A workspace's own list holds only the version of each.
 */
export const ExcerptPreview: View<{ excerptId: ObjectId; children: (slide: ResolvedSlide) => Children }> = ({
  excerptId,
  children,
}) => {
  const keyspace: Keyspace = ["workspace", useSub("workspace/current-id") ?? ""];
  const editorId = useSub("workspace/current-editor-id");
  const listed = useSub("objects/object", keyspace, excerptId);
  const version = listed && "seqId" in listed ? Number(listed.seqId) : undefined;
  const { data, state, refresh } = useRemoteData({
    key: ["excerpt", excerptId, version ?? ""],
    async fetch(signal) {
      if (!editorId || version === undefined) return undefined;
      const object = await fetchObject(keyspace, editorId, excerptId, signal);
      return isLive(object, "excerpt") ? object.data.firstSlide : undefined;
    },
  });
  const connected = useSub("sync/indicator", { keyspaces: [keyspace] }).state === "ok";
  const fetchWhatFailed = useEventCallback(() => state === "error" && refresh());
  useEffect(() => {
    if (connected) fetchWhatFailed();
  }, [connected, fetchWhatFailed]);
  // The last slide stays while a newer one loads.
  const [slide, setSlide] = useState(data);
  if (data && data !== slide) setSlide(data);
  return slide && children(slide);
};
