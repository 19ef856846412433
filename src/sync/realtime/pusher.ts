// The service's client library, loaded after the first page is drawn.
import type { ChannelName } from "api/realtime";
import { entry } from "lib/config";
import { errorData } from "lib/error";
import Pusher, { type ChannelAuthorizationHandler } from "pusher-js";
import type { Authorizer } from "sync/realtime/authorization";

/** Two switches for whoever looks into the connection. */
const LOG_TRAFFIC = false;
const ONLY_XHR_POLLING = false;

function authorizationHook(authorizer: Authorizer): ChannelAuthorizationHandler {
  return ({ channelName, socketId }, callback) => {
    authorizer.authorize(channelName as ChannelName, socketId).then(
      (auth) => auth && callback(null, { ...auth }),
      (error) => callback(new Error(JSON.stringify(errorData(error))), null),
    );
  };
}

export function connect(authorizer: Authorizer): Pusher {
  Pusher.logToConsole = LOG_TRAFFIC;
  if (entry("release_stage") === "local-dev") globalThis.localStorage?.removeItem("pusherTransportTLS");
  const isSecure = entry("document_sync_api_endpoint").startsWith("https:");
  // The library insists on TLS in every https page, as the desktop's is; a backend on this machine speaks none.
  if (!isSecure) Pusher.Runtime.getProtocol = () => "http:";
  return new Pusher(entry("pusher_key"), {
    cluster: entry("pusher_cluster"),
    wsHost: entry("pusher_host"),
    wsPort: entry("pusher_port"),
    wssPort: entry("pusher_port"),
    wsPath: entry("pusher_path"),
    forceTLS: isSecure,
    // The other transports would lead to the service's own hosts.
    enabledTransports: ONLY_XHR_POLLING ? ["xhr_polling"] : ["ws"],
    channelAuthorization: { customHandler: authorizationHook(authorizer) },
  });
}
