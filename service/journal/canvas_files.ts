/**
 * Pages name their files by storage id: `src_S3id` stands for `src`, and so on. Addresses are left out when a page is
 * stored and filled in when it is read, so that no page ever leads to a file elsewhere.
 */
const ADDRESSES = ["src", "videoSrc", "audioSrc", "captionSrc"];

const DEEPEST = 100;

type Json = null | boolean | number | string | Json[] | { [key: string]: Json };

export function withoutAddresses<Value>(value: Value): Value {
  return change(value as Json, (record) => {
    for (const key of ADDRESSES) delete record[key];
  }) as Value;
}

export function withAddresses<Value>(value: Value, addressOf: (fileId: string) => string): Value {
  return change(value as Json, (record) => {
    for (const key of ADDRESSES) {
      const fileId = record[`${key}_S3id`];
      if (typeof fileId === "string" && fileId) record[key] = addressOf(fileId);
    }
  }) as Value;
}

/** The storage ids of everything that a page shows or plays. */
export function fileIdsIn(value: unknown): string[] {
  const ids = new Set<string>();
  change(value as Json, (record) => {
    for (const key of ADDRESSES) {
      const fileId = record[`${key}_S3id`];
      if (typeof fileId === "string" && fileId) ids.add(fileId);
    }
  });
  return [...ids];
}

/** Works on the value itself, which was just parsed and belongs to nobody else. */
function change(value: Json, work: (record: { [key: string]: Json }) => void, depth = 0): Json {
  if (typeof value !== "object" || value === null) return value;
  if (depth > DEEPEST) return null;
  if (Array.isArray(value)) {
    // Strokes are long lists of lists of numbers, and hold no files.
    if (Array.isArray(value[0]) || typeof value[0] === "number") return value;
    for (const [index, item] of value.entries()) value[index] = change(item, work, depth + 1);
    return value;
  }
  work(value);
  for (const [key, item] of Object.entries(value)) {
    if (typeof item === "object" && item !== null) value[key] = change(item, work, depth + 1);
  }
  return value;
}
