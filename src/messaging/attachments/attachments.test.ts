/*
 * Checks the two stores behind a message's attachments against the test console: translations and
 * posts. Both are expected to share one load between callers who ask at the same time, and a post
 * must outlive a failed deletion.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora, alerts } = await startTestConsole();
/**
 * Imported here and not at the top, because static imports would run these modules before the
 * console has started.
 */
const { openAccount } = await import("../../core/account/open_account");
const { itemStore } = await import("./item_store");
const { messageTranslations } = await import("./message_translations");

beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

// Equal texts lead to the same `Loaded`, hence one request for three calls of `ensure`. The edited
// content makes a new key, so "Beans" is sent again too and merely comes back with the same
// translation.
test("translations go back to the texts they belong to, and new words are translated anew", async () => {
  const of = (content: string) => messageTranslations.of("msg.42", "fr", { content, itemText: "Beans" });
  const sent = vi.spyOn(globalThis, "fetch");
  const [first] = await Promise.all([of("Good morning").ensure(), of("Good morning").ensure()]);
  expect(Object.keys(first ?? {})).toEqual(["content", "itemText"]);
  expect(await of("Good morning").ensure()).toBe(first);
  expect(sent).toHaveBeenCalledTimes(1);
  const edited = await of("Good evening").ensure();
  expect(edited?.content).not.toBe(first?.content);
  expect(edited?.itemText).toBe(first?.itemText);
});

test("a post is loaded with its pages and can be deleted", async () => {
  const { item_id } = kivora.service.db.get<{ item_id: string }>(
    "SELECT item_id FROM message WHERE item_id IS NOT NULL LIMIT 1",
  )!;
  const attached = itemStore.of(item_id);
  const [item, same] = await Promise.all([attached.item.ensure(), attached.item.ensure()]);
  expect(item?.pages?.length).toBeGreaterThan(0);
  expect(same).toBe(item);

  // Each prepared answer serves one request. The 500 must leave the item in place and raise one
  // alert; the OK after it sets the item to null.
  const answer = vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response("", { status: 500 }));
  expect(await attached.delete()).toBe(false);
  expect(alerts).toHaveLength(1);
  expect(attached.item.value).toBe(item);
  answer.mockResolvedValueOnce(Response.json({ status: "OK", response: {} }));
  expect(await attached.delete()).toBe(true);
  expect(attached.item.value).toBeNull();
});
