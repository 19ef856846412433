export { DebouncedInput } from "components/kit/controls/input/field";
export { ActiveInput, LabeledInput, SliderInput } from "components/kit/controls/input/sliders";
