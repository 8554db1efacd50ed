/** The body of a POST. Lists and records spread into names such as "tags[0][id]"; what is null or empty isn't sent. */
export function encodeForm(parameters: object): string {
  let text = "";
  for (const [name, value] of Object.entries(parameters)) {
    if (value === null || value === undefined) continue;
    if (typeof value === "object") {
      for (const [key, inner] of Object.entries(value))
        text += `${encodeForm({ [`${name}[${key}]`]: inner })}&`;
    } else {
      text += `${encodeURIComponent(name)}=${encodeURIComponent(wellFormed(value))}&`;
    }
  }
  return text.replace(/&$/, "");
}

/** The query of a GET, in the order of the names. A list repeats its name, a record goes as JSON. */
export function encodeQuery(parameters: object): string {
  const query = new URLSearchParams();
  const inOrder = Object.entries(parameters).sort(([one], [other]) => (one < other ? -1 : 1));
  for (const [name, values] of inOrder) {
    for (const value of [values as unknown].flat()) {
      if (value === null || value === undefined) continue;
      query.append(name, typeof value === "object" ? JSON.stringify(value) : String(value as string));
    }
  }
  return query.toString();
}

/** A limit may have cut an emoji in half, which can't be encoded. */
function wellFormed(value: unknown): string {
  return String(value as string).replace(/\p{Surrogate}/gu, "\uFFFD");
}
