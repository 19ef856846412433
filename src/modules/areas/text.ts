// Writing rich text.
export {};
