export * from "util/css/rules";
export * from "util/css/values";
