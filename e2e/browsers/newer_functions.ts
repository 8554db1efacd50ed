/**
 * What browsers have learned since those that the README promises. Ours is newer, and would hide that a library can't
 * do without. Runs in the page and in its workers, so it uses nothing from outside.
 */
export function takeNewerFunctionsAway(): void {
  const newer: Record<string, string[]> = {
    AbortSignal: ["any"],
    Array: ["fromAsync"],
    "ArrayBuffer.prototype": ["transfer", "transferToFixedLength"],
    "Blob.prototype": ["bytes"],
    Error: ["isError"],
    Iterator: ["from", "concat", "zip"],
    "Iterator.prototype": [
      ...[
        "drop",
        "every",
        "filter",
        "find",
        "flatMap",
        "forEach",
        "map",
        "reduce",
        "some",
        "take",
        "toArray",
      ],
    ],
    Intl: ["DurationFormat", "Segmenter"],
    Map: ["groupBy"],
    "Map.prototype": ["getOrInsert", "getOrInsertComputed"],
    Math: ["f16round", "sumPrecise"],
    Object: ["groupBy"],
    Promise: ["try", "withResolvers"],
    RegExp: ["escape"],
    "Response.prototype": ["bytes"],
    "Set.prototype": [
      ...["difference", "intersection", "symmetricDifference", "union"],
      ...["isDisjointFrom", "isSubsetOf", "isSupersetOf"],
    ],
    Uint8Array: ["fromBase64", "fromHex"],
    "Uint8Array.prototype": ["setFromBase64", "setFromHex", "toBase64", "toHex"],
    URL: ["parse"],
    "WeakMap.prototype": ["getOrInsert", "getOrInsertComputed"],
    globalThis: ["Float16Array", "Iterator", "requestIdleCallback"],
  };
  for (const [path, names] of Object.entries(newer)) {
    const owner = path.split(".").reduce<any>((value, name) => value?.[name], globalThis);
    for (const name of names) if (owner) delete owner[name];
  }
}
