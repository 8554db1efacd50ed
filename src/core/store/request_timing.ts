/** What the service says, in the `extensions` of a GraphQL reply, about the time that its parts took. */
export interface GqlExtensions {
  DynamoDb?: string[];
  Elasticsearch?: string[];
  Lambda?: string[];
  total_request_took?: number | string;
}

/** All times in milliseconds; a time is only there when the service tells it. */
export function getApiRequestTimingFromGqlExtensions(extensions?: GqlExtensions): Record<string, number> {
  const timing: Record<string, number> = {};
  const add = (name: string, seconds: string | number) => {
    const milliseconds = Number.parseFloat(String(seconds)) * 1000;
    if (!Number.isNaN(milliseconds)) timing[name] = (timing[name] ?? 0) + milliseconds;
  };
  const lists = {
    dynamoTimeMs: "DynamoDb",
    elasticsearchTimeMs: "Elasticsearch",
    lambdaTimeMs: "Lambda",
  } as const;
  for (const [name, list] of Object.entries(lists)) {
    if (!extensions?.[list]) continue;
    timing[name] = 0;
    for (const entry of extensions[list]) {
      const [, seconds, model] = /took: ([^,]*)(?:, model: ([^,]*),)?/.exec(entry) ?? [];
      if (seconds) add(name, seconds);
      if (seconds && model && list === "DynamoDb") add(`dynamoTimeMs_${model}`, seconds);
    }
  }
  if (extensions?.total_request_took !== undefined) add("totalApiTimeMs", extensions.total_request_took);
  return timing;
}
