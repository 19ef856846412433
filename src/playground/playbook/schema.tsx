/*
 * Draws a schema as a table of its keys, with a nested table wherever a member has keys of its
 * own. SchemaView calls itself one level deeper for each member and falls back to the schema's
 * description where it can't or may not go on.
 */
import type { Schema } from "lib/schema";
import type { View } from "views";
import "./code.css";

/** Schemas may refer to themselves. */
const MAX_DEPTH = 3;

/**
 * The read stands inside the try because it may itself throw; then one cell reports the failure
 * and the rest of the table stays.
 */
function readKeys(schema: Schema): Schema["keys"] | "failed" {
  try {
    return schema.keys;
  } catch (error) {
    console.error("Failed to expand spec", schema.description, error);
    return "failed";
  }
}

/** Keys of an object, or of a component's props. */
export const SchemaView: View<{ schema: Schema; depth?: number }> = ({ schema, depth = 0 }) => {
  // Depths 0, 1 and 2 are expanded. At 3 the keys aren't even read, which ends a schema that
  // contains itself.
  const keys = depth < MAX_DEPTH ? readKeys(schema) : undefined;
  if (keys === "failed") return "Failed to expand spec";
  if (!keys) return schema.description && <code>{schema.description}</code>;
  return (
    <table className="schema-table">
      <tbody>
        {Object.entries(keys).map(([key, { schema: member, required, doc }]) => (
          <tr key={key}>
            <th
              scope="row"
              className={required ? "required" : undefined}
              title={`${required ? "Required" : "Optional"} ${key}`}
            >
              {key}
            </th>
            <td>
              <SchemaView schema={member} depth={depth + 1} />
            </td>
            {doc && <td className="secondary">{doc}</td>}
          </tr>
        ))}
      </tbody>
    </table>
  );
};
