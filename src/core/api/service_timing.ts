/** Milliseconds by name. */
export type Timing = Readonly<Record<string, number>>;

/** The service's parts, by the names of their lists in a reply's `extensions`. */
const PARTS = {
  DynamoDb: "dynamoTimeMs",
  Elasticsearch: "elasticsearchTimeMs",
  Lambda: "lambdaTimeMs",
} as const;

/** How long the service's parts took for a GraphQL reply, where it tells. Its lists hold lines like "took: 0.012, model: Person,". */
export function readServiceTiming(extensions: unknown): Timing {
  const told = (extensions ?? {}) as Record<string, unknown>;
  const timing: Record<string, number> = {};
  const add = (name: string, seconds: string) => {
    const milliseconds = parseFloat(seconds) * 1000;
    if (milliseconds >= 0) timing[name] = (timing[name] ?? 0) + milliseconds;
  };
  for (const [part, name] of Object.entries(PARTS)) {
    const lines = told[part];
    if (!Array.isArray(lines)) continue;
    timing[name] = 0;
    for (const line of lines) {
      const [, seconds, model] = /took: ([^,]*),(?: model: ([^,]*),)?/.exec(String(line)) ?? [];
      if (seconds === undefined) continue;
      add(name, seconds);
      if (model && part === "DynamoDb") add(`${name}_${model}`, seconds);
    }
  }
  add("totalApiTimeMs", String(told.total_request_took));
  return timing;
}
