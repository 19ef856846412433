import { lookup } from "node:dns";
import { BlockList, isIP, type LookupFunction } from "node:net";
import { AppError } from "lib/error";

const notPublic = new BlockList();
for (const subnet of [
  "0.0.0.0/8",
  "10.0.0.0/8",
  "100.64.0.0/10",
  "127.0.0.0/8",
  "169.254.0.0/16",
  "172.16.0.0/12",
  "192.0.0.0/24",
  "192.168.0.0/16",
  "198.18.0.0/15",
  "224.0.0.0/3",
  "::/96",
  "fc00::/7",
  "fe80::/9",
  "ff00::/8",
]) {
  const [address = "", prefix] = subnet.split("/");
  notPublic.addSubnet(address, Number(prefix), familyOf(address));
}

/** Of what is an address: `isIP` compiles long patterns, which a start has no time for. */
function familyOf(address: string) {
  return address.includes(":") ? "ipv6" : "ipv4";
}

/** An IP address that is neither this machine nor in a private network. */
function isPublicAddress(address: string): boolean {
  return isIP(address) !== 0 && !notPublic.check(address, familyOf(address));
}

function refusal(host: string): AppError {
  return new AppError(`${host} is no public address.`, { reason: "not-public" });
}

const publicLookup: LookupFunction = (hostname, options, done) => {
  lookup(hostname, { ...options, all: true }, (error, addresses) => {
    const first = addresses?.[0];
    if (error || !first) done(error, []);
    else if (!addresses.every(({ address }) => isPublicAddress(address))) done(refusal(hostname), []);
    else if (options.all) done(null, addresses);
    else done(null, first.address, first.family);
  });
};

/**
 * Options for `http.request` that let it reach public addresses only; refusals have the reason "not-public". The very
 * look-up that the connection uses is tested, so a name can't answer differently a moment later.
 */
export function publicOnly(url: URL): { readonly lookup: LookupFunction } {
  const host = url.hostname.replace(/^\[|\]$/g, "");
  if (isIP(host) && !isPublicAddress(host)) throw refusal(host);
  return { lookup: publicLookup };
}
