export * from "app/services/performance/interactions";
export * from "app/services/performance/measures";
