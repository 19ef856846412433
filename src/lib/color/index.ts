export * from "lib/color/convert";
