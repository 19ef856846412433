export { eventSchemas, resourceIdSchema, stateSchemas } from "app/model-specs/application";
export { blockSchemas, entitySchemas } from "app/model-specs/entities";
export { objectKindsByScope, objectSchemas, schemaForScope } from "app/model-specs/objects";
