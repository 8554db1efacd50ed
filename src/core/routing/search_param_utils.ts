/** For the console's hash routes. Values are taken as they are; one that is empty leaves its bare name. */
export function addParamsToPath(path: string, params: Record<string, unknown>): string {
  const query = Object.entries(params).map(([name, value]) =>
    value ? `${name}=${String(value as string)}` : name,
  );
  if (!query.length) return path;
  return path + (path.includes("?") ? "&" : "?") + query.join("&");
}
