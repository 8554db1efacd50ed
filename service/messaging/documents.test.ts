// @vitest-environment jsdom
import { parse, validate } from "graphql";
import { expect, test, vi } from "vitest";
import { makeSchema } from "../graphql/schema";
import types from "./schema.graphql?raw";

const texts = vi.hoisted(() => new Set<string>());
vi.mock("../../src/messaging/graphql/fragments", async (load) => {
  const fragments = await load<typeof import("../../src/messaging/graphql/fragments")>();
  return {
    ...fragments,
    withFragments(document: string) {
      const text = fragments.withFragments(document);
      texts.add(text);
      return text;
    },
  };
});
vi.mock("../../src/core/api/gql_post", async (load) => ({
  ...(await load<object>()),
  gqlPost: async () => {
    const { OutdatedError } = await import("../../src/core/api/api_error");
    throw new OutdatedError();
  },
}));

test("the service understands everything that the page asks of it", async () => {
  // Most documents are made when their module loads.
  const modules = import.meta.glob(["/src/messaging/**/*.{ts,tsx}", "!/src/messaging/**/*.test.*"]);
  const sources = import.meta.glob<string>("/src/messaging/**/*.{ts,tsx}", {
    query: "?raw",
    import: "default",
    eager: true,
  });
  for (const [path, load] of Object.entries(modules)) {
    if (/(gql|simple)Document\b/.test(sources[path]!)) await load();
  }
  // These are made of the people whom they ask for.
  const { peopleCache } = await import("../../src/messaging/people/people_cache");
  const { DraftRecipients } = await import("../../src/messaging/people/draft_recipients");
  await peopleCache.updateBasicPeopleCache(["person.a-1"]);
  await peopleCache.loadRights("person.a-1").catch(() => {});
  const draft = new DraftRecipients("conv.draft", "person.b");
  draft.addPerson({ id: "person.a-1", displayName: "Ada" });
  await draft.loadExactMatchingConversation();

  const { schema } = makeSchema([{ types, resolvers: {} }]);
  const faults = [...texts].flatMap((text) =>
    validate(schema, parse(text)).map(({ message }) => `${message} (${text.trim().slice(0, 80)})`),
  );
  expect(faults).toEqual([]);
  expect(texts.size).toBeGreaterThan(40);
});
