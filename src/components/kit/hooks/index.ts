export { useMediaElement } from "components/kit/hooks/media";
export { useMouseIdle, useSwipe } from "components/kit/hooks/pointer";
export { useVirtualList } from "components/kit/hooks/scroll";
export { useScrollState } from "components/kit/hooks/scroll-state";
export { useFittedSize, useResizeObserver, useTextOverflow } from "components/kit/hooks/size";
export { useDebouncedCallback, useLocalStorageState } from "components/kit/hooks/state";
export { useVisibleInContainer } from "components/kit/hooks/visibility";
export { useEventCallback } from "headless/refs";
