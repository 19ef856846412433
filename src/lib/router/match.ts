/*
 * Turns routes into addresses and addresses into routes, both from the patterns in `paths`, so the
 * two directions agree. Building fills the parameters into the pattern and encodes them; matching
 * decodes the segments, tries each given name, ranks those that fit and reads the query for the
 * best one alone. Patterns are parsed anew on each call, and no state is kept.
 */
import { paths } from "lib/router/paths";
import type { Route, RouteName, RouteParams, RouteState } from "lib/router/types";

type Params = Record<string, string | undefined>;
type ParamName = { [Name in RouteName]: keyof RouteParams<Name> }[RouteName];

const camel = (name: string) => name.replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase());
/**
 * Empty segments are dropped, so leading, trailing and doubled slashes don't count.
 */
const segmentsOf = (path: string) => path.split("/").filter(Boolean);

function patternOf(name: RouteName) {
  const [path = "", query] = paths[name].split("?");
  return { segments: segmentsOf(path), query: query?.split("&").map((key) => key.replace(/^:/, "")) ?? [] };
}

/** For code that serves routes with and without the parameter. */
export function routeParam(route: Route | undefined, name: ParamName): string | undefined {
  return (route?.params as Params | undefined)?.[name];
}

/** Path and query. Parameters that the route doesn't declare are left out. */
export function buildPath(route: Route): string {
  const params: Params = route.params ?? {};
  const pattern = patternOf(route.name);
  const segments = pattern.segments.map((segment) => {
    if (!/^[:*]/.test(segment)) return segment;
    const value = params[camel(segment.slice(1))];
    // Empty text is refused too: its segment would vanish when the address is split again.
    if (!value) throw new Error(`The route "${route.name}" needs the parameter ${segment}`);
    // Only a star value keeps its slashes: "a/b c" becomes "a/b%20c", while for a ":" parameter
    // "a/b" becomes "a%2Fb".
    return (segment.startsWith("*") ? value.split("/") : [value]).map(encodeURIComponent).join("/");
  });
  const query = new URLSearchParams();
  for (const key of pattern.query) {
    const value = params[camel(key)];
    if (value !== undefined) query.set(key, value);
  }
  return `/${segments.join("/")}${query.size > 0 ? `?${query}` : ""}`;
}

/** The route among `names` that a path with its query leads to. From the left, a word beats a parameter and that the rest. */
export function matchPath(names: Iterable<RouteName>, address: string): RouteState | undefined {
  const [, path = "", search = ""] = /^([^?#]*)(\?[^#]*)?/.exec(address) ?? [];
  const segments = decodedSegments(path);
  if (!segments) return undefined;
  const matches = [...names].flatMap((name) => {
    const pattern = patternOf(name);
    const params = matchSegments(pattern.segments, segments);
    // One digit for each segment: "document-analytics" gets "00110" and `slide` "00111", so the
    // former sorts first.
    return params ? [{ name, params, pattern, rank: pattern.segments.map(rankOf).join("") }] : [];
  });
  const [best] = matches.sort((a, b) => a.rank.localeCompare(b.rank));
  if (!best) return undefined;
  const query = new URLSearchParams(search);
  for (const key of best.pattern.query) {
    const value = query.get(key);
    if (value !== null) best.params[camel(key)] = value;
  }
  return { name: best.name, params: best.params } as RouteState;
}

function rankOf(segment: string): number {
  if (segment.startsWith("*")) return 2;
  return segment.startsWith(":") ? 1 : 0;
}

function decodedSegments(path: string): readonly string[] | undefined {
  try {
    // Decoded only after the split, so that "%2F" stays within its segment. Malformed encoding
    // throws, which makes the address match nothing.
    return segmentsOf(path).map(decodeURIComponent);
  } catch {
    return undefined;
  }
}

function matchSegments(pattern: readonly string[], segments: readonly string[]): Params | undefined {
  const params: Params = {};
  for (const [index, part] of pattern.entries()) {
    const segment = segments[index];
    if (segment === undefined) return undefined;
    // The check above has made sure that at least one segment is left, so "/app/playbook" is no
    // "playbook-story".
    if (part.startsWith("*")) return { ...params, [camel(part.slice(1))]: segments.slice(index).join("/") };
    if (part.startsWith(":")) params[camel(part.slice(1))] = segment;
    else if (part !== segment) return undefined;
  }
  return pattern.length === segments.length ? params : undefined;
}
