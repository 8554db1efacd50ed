/*
 * Asks one shared test service for link details and for questions, and checks the answers along
 * with who is refused.
 */
import { expect, test } from "vitest";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";

const kivora = await startTestService();

test("a link is judged without being fetched", async () => {
  const statusOf = async (url: string) =>
    (await kivora.asClass(DEMO.room12).get("/api/util/link_details", { url })).response.url_status;
  const cases = [
    ...[
      ["https://www.beans.test/a", "ok_url"],
      ["kivora.test", "ok_url"],
      ["http://rude.test", "bad_words_url"],
    ],
    ...[
      ["javascript:alert(1)", "bad_url"],
      ["no address", "bad_url"],
      ["disabled.test", "links_disabled"],
    ],
  ] as const;
  // The address stands on both sides so that a failure names the case it belongs to.
  for (const [url, status] of cases) expect([url, await statusOf(url)]).toEqual([url, status]);
  expect(await statusOf(`${kivora.service.pageOrigin}/#/item/item.1`)).toBe("ok_url");
  // A visitor has no session, so even an address that is fine for a class gets no verdict.
  expect((await kivora.visitor.get("/api/util/link_details", { url: "beans.test" })).outcome).toBe(610);
});

test("teachers get questions about a topic", async () => {
  const ask = (personId: string, topic: string) =>
    kivora.as(personId).get("/api/prompt/generate_question", { topic });
  expect((await ask(DEMO.teacher, "Plants")).response.questions[0].correctResponse).toEqual(["Water"]);
  // No topic of the bank occurs in this text, so there are no questions and all three topics come
  // back as suggestions.
  expect((await ask(DEMO.teacher, "<b>")).response).toMatchObject({
    questions: [],
    topicSuggestions: { length: 3 },
  });
  expect((await ask(DEMO.family, "Plants")).outcome).toBe(403);
});
