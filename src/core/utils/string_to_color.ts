function hashFromString(text: string): number {
  let hash = 0;
  for (let index = 0; index < text.length; index++) hash = (text.charCodeAt(index) + 31 * hash) | 0;
  return hash;
}

/** The same colour for the same name, and none so pale that it disappears. */
export function stringToColor(text: string): string {
  const hash = hashFromString(text);
  const color = ((hash & 0xff) << 16) | (hash & 0xff00) | ((hash >> 16) & 0xff);
  return `#${Math.min(color, 0xeeeeee).toString(16).padStart(6, "0")}`;
}
