export { useSlider } from "headless/slider/context";
export { Scrubber } from "headless/slider/scrubber";
export { Slider, type SliderProps, SliderThumb, SliderTrack } from "headless/slider/slider";
