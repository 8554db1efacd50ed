import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { identifyRequests } from "./exchange";
import { firstField, gqlPost, toGqlAlias } from "./gql_post";
import { readServiceTiming } from "./service_timing";

const sent = vi.fn<(address: string, settings: RequestInit) => Promise<Response>>();
beforeEach(() => {
  vi.stubGlobal("fetch", sent);
  sent.mockReset();
  identifyRequests(() => ({ authToken: "mine", personId: "person.42" }));
});
afterAll(() => {
  vi.unstubAllGlobals();
});

// The first two fail inside gqlPost. The typed errors come back as data, so gqlPost resolves and
// only firstField turns them into a failure.
test.each([
  ["a request that fails", { data: { a: 1 }, errors: [{ message: "No" }] }, { suggestedAction: "retry" }],
  ["no data", { data: {} }, { code: -1 }],
  [
    "a typed error with words of its own",
    { data: { a: { __typename: "InvalidArgument", errorCode: "TooManyRecipients", debugMessage: "51" } } },
    {
      suggestedAction: "edit",
      uiTitle: { i18nKey: "common:errors.TooManyRecipients.title" },
      uiMessage: { i18nKey: "common:errors.TooManyRecipients.message", values: { error: "51" } },
    },
  ],
  [
    "a typed error without words",
    { data: { a: { __typename: "TooManyRequests", errorCode: "Slowly" } } },
    { suggestedAction: "retry", uiTitle: { i18nKey: "common:genericErrorTitle" } },
  ],
])("a GraphQL reply with %s is a failure", async (_, reply, error) => {
  sent.mockResolvedValue(Response.json(reply));
  await expect(gqlPost<Record<string, unknown>>({ query: "{ a }" }).then(firstField)).rejects.toMatchObject(
    error,
  );
});

test("a mutation whose reply was lost goes out again under its key, a query needs none", async () => {
  // Each call needs a Response of its own, since a body can be read only once.
  sent.mockImplementation(async () => Response.json({ data: { a: 1, b: 2 }, extensions: { took: 1 } }));
  // This goes before the implementation above, for the first call alone. The second try inside
  // exchange reuses the same headers, and so the same key.
  sent.mockRejectedValueOnce(new TypeError("Failed to fetch"));
  expect(await gqlPost({ query: "mutation { a }" })).toEqual({
    data: { a: 1, b: 2 },
    extensions: { took: 1 },
  });
  expect(firstField(await gqlPost<Record<string, unknown>>({ query: "{ a }" }))).toBe(1);
  const headers = sent.mock.calls.map(([, init]) => new Headers(init.headers));
  const [first, again, query] = headers.map((all) => all.get("idempotency-key"));
  expect(first).toBeTruthy();
  expect([again, query]).toEqual([first, null]);
  expect(headers[0]!.get("classCodeStudentId")).toBe("person.42");
});

// A mutation goes through doOnce, which asks for its fate before it sends again; "never" lets it
// go out until the third try is used up. A query is simply repeated by askAgain, after 500 and
// then 1000 ms.
test("what a busy gateway refuses is tried three times", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  sent.mockImplementation(async (address) =>
    address === "/api/deed/fate"
      ? Response.json({ status: "OK", response: { fate: "never" } })
      : new Response("", { status: 502 }),
  );
  for (const query of ["mutation { a }", "{ a }"]) {
    sent.mockClear();
    // Caught at once, or the rejection would count as unhandled while the timers run.
    const failure = gqlPost({ query }).catch((error: unknown) => error);
    await vi.runAllTimersAsync();
    expect(await failure).toMatchObject({ code: 502 });
    // The questions about the fate go through the same mock and mustn't be counted.
    expect(sent.mock.calls.filter(([address]) => address === "/kv2_gql")).toHaveLength(3);
  }
  vi.useRealTimers();
});

test("reads how long the service's parts took", () => {
  const DynamoDb = [
    "took: 0.012, model: Person,",
    "took: 0.003, model: Class,",
    "took: 0.005, model: Person,",
  ];
  // Seconds become milliseconds: 12 + 3 + 5 = 20 in all, 12 + 5 = 17 for Person. The entry without
  // a number adds nothing.
  const extensions = { DynamoDb: [...DynamoDb, "took: long,"], total_request_took: 0.1 };
  const timing = Object.entries(readServiceTiming(extensions)).map(([name, time]) => [
    name,
    Math.round(time),
  ]);
  expect(Object.fromEntries(timing)).toEqual({
    dynamoTimeMs: 20,
    dynamoTimeMs_Person: 17,
    dynamoTimeMs_Class: 3,
    totalApiTimeMs: 100,
  });
  expect(readServiceTiming(undefined)).toEqual({});
});

test("makes aliases of ids", () => {
  expect(toGqlAlias("conv.a-b-c")).toBe("conva_b_c");
});
