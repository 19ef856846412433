export { type MediaState, useMediaElement } from "components/kit/hooks/media";
export { type SwipeDirection, useMouseIdle, useSwipe } from "components/kit/hooks/pointer";
export { useVirtualList } from "components/kit/hooks/scroll";
export { useScrollState } from "components/kit/hooks/scroll-state";
export { useFittedSize, useResizeObserver, useTextOverflow } from "components/kit/hooks/size";
export { useDebouncedCallback, useLocalStorageState } from "components/kit/hooks/state";
export { useRelativeTime } from "components/kit/hooks/time";
export { useVisibleInContainer } from "components/kit/hooks/visibility";
export { mergeRefs, useEventCallback } from "headless/refs";
