import { regEventDbIn, slice } from "app/events";

regEventDbIn(slice("logging"))("logging/set", (settings, changes) => ({ ...settings, ...changes }));
