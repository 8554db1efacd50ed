/*
 * Asks the played Google courses over HTTP and checks their paging, an empty list, an unknown
 * course and a request without a token.
 */
import { expect, test } from "vitest";
import { startTestService } from "../test_service";

test("Google's courses come page by page, for who has been let in", async () => {
  const { url } = await startTestService();
  const ask = async (path: string, headers = { authorization: "Bearer x" }) =>
    (await fetch(`${url}/outside/google/courses/${path}`, { headers })).json() as Promise<
      Record<string, any>
    >;
  const first = await ask("list?courseStates=ACTIVE");
  const second = await ask(`list?courseStates=ACTIVE&pageToken=${first.nextPageToken}`);
  // Three of the active courses come on the first page and two on the second, which therefore
  // names no next one.
  expect([...first.courses, ...second.courses]).toHaveLength(5);
  expect(second.nextPageToken).toBeUndefined();
  expect(await ask("course-art-2/students")).toEqual({});
  expect(await ask("nothing")).toMatchObject({ error: { code: 404 } });
  expect(await ask("list", { authorization: "" })).toMatchObject({ error: { code: 401 } });
});
