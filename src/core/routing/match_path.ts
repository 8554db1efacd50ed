export interface PathPattern {
  /** Literal segments and parameters: "/district/:districtId/settings/:group?", "/c/:id(conv[^/]*)?". */
  path: string;
  /** Nothing may follow. */
  exact?: boolean;
  /** A slash at the end counts. */
  strict?: boolean;
}

export interface PathMatch {
  /** The pattern, on which nested routes build. */
  path: string;
  params: Partial<Record<string, string>>;
}

const PARAMETER = /\/:(\w+)(?:\(([^)]+)\))?(\?)?/g;

export function matchPath(pathname: string, { path, exact, strict }: PathPattern): PathMatch | null {
  const names: string[] = [];
  const stem = path.replace(/\/+$/, "");
  const source = stem.replace(PARAMETER, (_all, name: string, rule = "[^/]+", optional?: string) => {
    names.push(name);
    return optional ? `(?:/(${rule}))?` : `/(${rule})`;
  });
  const slash = strict && path.endsWith("/") ? "/" : "(?:/|$)";
  const match = new RegExp(`^${source}${slash}${exact ? "$" : ""}`).exec(pathname);
  if (!match) return null;
  const params = Object.fromEntries(names.map((name, index) => [name, decode(match[index + 1])]));
  return { path: stem, params };
}

/** People type addresses too: one that can't be decoded stays as it is. */
function decode(value: string | undefined): string | undefined {
  try {
    return value && decodeURIComponent(value);
  } catch {
    return value;
  }
}
