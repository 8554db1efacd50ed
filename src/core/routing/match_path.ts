export interface PathPattern {
  /**
   * Literal segments and parameters: "/district/:districtId/settings/:group?", "/c/:id(conv[^/]*)?". One with a star
   * takes the rest of the path, slashes included: "/class/:classId/activities/:subpath*?".
   */
  path: string;
  /** Nothing may follow. */
  exact?: boolean;
  /** A slash at the end counts. */
  strict?: boolean;
}

export interface PathMatch {
  /** The pattern, on which nested routes build. */
  path: string;
  /** Absent ones have no entry. */
  params: Partial<Record<string, string>>;
}

const PARAMETER = /\/:(\w+)(?:\(([^)]+)\)|(\*))?(\?)?/g;

/** The console tries its whole table at every move. */
const compiled = new Map<string, { expression: RegExp; names: string[] }>();

export function matchPath(pathname: string, { path, exact, strict }: PathPattern): PathMatch | null {
  const stem = path.replace(/\/+$/, "");
  // Most patterns are those of other places, and needn't be compiled for it.
  if (!pathname.startsWith(stem.split("/:", 1)[0]!)) return null;
  const slash = strict && path.endsWith("/") ? "/" : "(?:/|$)";
  const { expression, names } = compile(stem, `${slash}${exact ? "$" : ""}`);
  const match = expression.exec(pathname);
  if (!match) return null;
  const params: PathMatch["params"] = {};
  for (const [index, name] of names.entries()) {
    const value = match[index + 1];
    if (value !== undefined) params[name] = decode(value);
  }
  return { path: stem, params };
}

function compile(stem: string, end: string) {
  const key = stem + end;
  const known = compiled.get(key);
  if (known) return known;
  const names: string[] = [];
  const source = stem.replace(
    PARAMETER,
    (_all, name: string, rule?: string, rest?: string, optional?: string) => {
      names.push(name);
      const value = `/(${rule ?? (rest ? ".+?" : "[^/]+")})`;
      return optional ? `(?:${value})?` : value;
    },
  );
  const made = { expression: new RegExp(`^${source}${end}`), names };
  compiled.set(key, made);
  return made;
}

/** People type addresses, too, and paste damaged ones: what can't be decoded stays as it is. */
export function decode(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
}
