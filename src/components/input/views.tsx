export { DebouncedInput, type FieldProps, type NumberFieldProps } from "components/input/field";
export { ActiveInput, LabeledInput, SliderInput } from "components/input/sliders";
