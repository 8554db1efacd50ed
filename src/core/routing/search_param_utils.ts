/** For the console's hash routes. Values are taken as they are; one that is empty leaves its bare name. */
export function addParamsToPath(path: string, params: Record<string, unknown>): string {
  const query = Object.entries(params).map(([name, value]) =>
    value ? `${name}=${String(value as string)}` : name,
  );
  if (!query.length) return path;
  return path + (path.includes("?") ? "&" : "?") + query.join("&");
}

export function getSearchParams(path: string): Record<string, string | true> {
  const pairs = (path.split("?")[1] ?? "").split("&").filter(Boolean);
  return Object.fromEntries(
    pairs.map((pair) => {
      const [name, value] = pair.split("=");
      return [name, value ?? true];
    }),
  );
}

/** The query of the console's hash route, or of the page when there is none. */
export function getConsoleSearchParams(): Record<string, string> {
  return Object.fromEntries(new URL(window.location.href.replace("/#/", "/")).searchParams);
}
