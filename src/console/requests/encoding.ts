type Parameters = Record<string, unknown>;

/** The body of a POST. Lists and records spread into names such as "tags[0][id]"; what is null or empty isn't sent. */
export function encodeForm(parameters: object): string {
  let text = "";
  for (const [name, value] of Object.entries(parameters)) {
    if (value === null || value === undefined) continue;
    if (typeof value === "object") {
      for (const [key, inner] of Object.entries(value))
        text += `${encodeForm({ [`${name}[${key}]`]: inner })}&`;
    } else {
      text += `${encodeURIComponent(name)}=${encodeURIComponent(value as string)}&`;
    }
  }
  return text.replace(/&$/, "");
}

/** The query of a GET, in the order of the names. A list repeats its name, a record goes as JSON. */
export function encodeQuery(parameters: Parameters): string {
  const query = new URLSearchParams();
  for (const name of Object.keys(parameters).sort()) {
    for (const value of [parameters[name]].flat()) {
      if (value === null || value === undefined) continue;
      query.append(name, typeof value === "object" ? JSON.stringify(value) : String(value as string));
    }
  }
  return query.toString();
}
