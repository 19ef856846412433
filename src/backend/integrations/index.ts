// Connections to outside services, and stand-ins for those services: nothing here leaves the machine.
import type { Feature } from "backend/feature";
import { consentRoutes } from "backend/integrations/consent";
import { integrationEndpoints } from "backend/integrations/endpoints";
import { googleRoutes } from "backend/integrations/google";

/**
 * Workspaces and people share one table: ownerId holds the id of either, and the primary key lets
 * an owner have one connection per integration. That is why both handlers run the same deletion;
 * without them the sealed rows would outlive their owner.
 */
export const integrations: Feature = {
  migrations: [
    {
      name: "connections",
      sql: `CREATE TABLE connections (
        ownerId TEXT NOT NULL, integration TEXT NOT NULL, sealed BLOB NOT NULL, PRIMARY KEY (ownerId, integration)
      );`,
    },
  ],
  endpoints: integrationEndpoints,
  routes: [...consentRoutes, ...googleRoutes],
  on: {
    "workspace-deleting": ({ db }, { workspaceId }) =>
      void db.run("DELETE FROM connections WHERE ownerId = ?", workspaceId),
    "person-leaving": ({ db }, { userId }) => void db.run("DELETE FROM connections WHERE ownerId = ?", userId),
  },
};
