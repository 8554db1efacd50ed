import { FIRST_INDEX, type GraphQuery } from "../../core/records/browsers";

export function isSameQuery(one: GraphQuery, other: GraphQuery): boolean {
  return (["pk", "sk", "index"] as const).every((name) => (one[name] || "") === (other[name] || ""));
}

/** These only say where a record stands among others. */
const SORT_KEYS = ["_sk", "_gsi1_sk"];

/** What a field's value leads to; nothing for plain values, and for the node that is shown. */
export function linkOf(
  field: string,
  value: unknown,
  shown: GraphQuery,
  modelNames: readonly string[],
): GraphQuery | undefined {
  if (typeof value !== "string" || SORT_KEYS.includes(field) || !value.includes(".")) return undefined;
  const [model] = value.split(".");
  if (!modelNames.some((name) => name === model || name === `mc.${model}`)) return undefined;
  const query = field === "_gsi1_pk" ? { index: FIRST_INDEX, pk: value } : { pk: value };
  return isSameQuery(query, shown) ? undefined : query;
}
