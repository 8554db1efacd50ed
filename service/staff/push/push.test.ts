/*
 * Runs the push tool through its addresses against one test service that all the tests here share,
 * signed in as demo staff. The first test follows an audience from upload over statistics to
 * sending; the others cover the filters and the refusals. The expected numbers rest on the demo
 * phones and on the payload below, which means iPhones with the main app only.
 */
import { expect, test } from "vitest";
import type { PushOutcome, PushPayload, PushStats } from "../../../src/core/records/staff_push";
import type { TaskInfo } from "../../../src/core/records/tasks";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const staff = kivora.as(DEMO.staff);
const address = "/api/admin/tool/send_user_push";
const payload: PushPayload = {
  send_to_ios: true,
  send_to_android: false,
  send_to_rozoruviv_app: true,
  send_to_parent_app: false,
  payload_item_id: "item.00000000-0000-4000-8000-000000000001",
  payload_message: "Hi {{first_name}}!",
  user_role: "teacher",
};

/**
 * The payload travels in the query, while the filters or the file go into the form. `changes`
 * override single fields of the payload for one call.
 */
async function build(fields: Record<string, string | Blob>, changes: Partial<PushPayload> = {}) {
  const body = new FormData();
  for (const [name, value] of Object.entries(fields)) body.set(name, value);
  const query = new URLSearchParams(
    Object.entries({ ...payload, ...changes }).map(([name, value]) => [name, String(value)]),
  );
  const reply = await staff.fetch(`${address}/generate_csv?${query}`, { method: "POST", body });
  return (await reply.json()) as { response: TaskInfo; error_dict?: { error_message: string } };
}

async function finished<Result>({ task_info_id }: TaskInfo): Promise<Result> {
  // Waiting for the running work first makes a single poll enough.
  await Promise.all(service.running);
  const { response } = await staff.get<TaskInfo>("/api/task_info/poll", { task_info_id });
  expect(response.status).toBe("SUCCEED");
  return response.result as Result;
}

test("a push goes to the phones of its audience, and to nobody else", async () => {
  // The blank line, the spaces and the mixed line ends must all vanish when the file is split.
  const addresses =
    "teacher@kivora.test\r\n\r\n coteacher@kivora.test \nfamily@kivora.test\nnobody@kivora.test";
  const { response: task } = await build({ file: new Blob([addresses]) });
  expect(task.polling_interval).toBe(1);
  const { s3_url, messages } = await finished<{ s3_url: string; messages: string }>(task);
  // In a pattern the dot stops at line ends, so this allows the heading and exactly two rows. They
  // follow the order of the file, as addresses aren't sorted.
  expect(await (await fetch(s3_url)).text()).toMatch(
    /^Person ID.*\r\nperson\.priya,.*\r\nperson\.jonas,.*\r\n$/,
  );
  // The unknown address is named on the first line. The second ends in 1 for the family account,
  // which lacks the role "teacher".
  expect(messages).toMatch(/nobody@kivora\.test\n.*1$/);

  const task_id = task.task_info_id;
  const stats = async () => (await staff.get<PushStats>(`${address}/get_task_stats`, { task_id })).response;
  // The teacher's iPhone is the one that counts; the same person's Android phone is switched off
  // by the payload. The coteacher has only an Android phone and so is the one skipped.
  expect(await stats()).toEqual({
    ios_rozoruviv_count: 1,
    ios_parent_count: 0,
    android_rozoruviv_count: 0,
    android_parent_count: 0,
    skip_count: 1,
    sent_timestamps: [],
  });
  const send = () => staff.post<TaskInfo>(`${address}/send_push`, { task_id });
  const { response: sending } = await send();
  expect(await finished<PushOutcome>(sending)).toMatchObject({ success_count: 1, skip_count: 1 });
  expect(service.outbox.to("teacher@kivora.test")!.text).toBe("Hi Priya!");
  expect(service.outbox.to("coteacher@kivora.test")).toBeUndefined();
  expect((await stats()).sent_timestamps).toHaveLength(1);
  // Sets the ended sending back to running, so that the next attempt meets the guard against
  // sending twice at once.
  service.db.run("UPDATE task SET status = 'PROCESSING' WHERE task_info_id = @task_info_id", {
    task_info_id: sending.task_info_id,
  });
  expect((await send()).outcome).toBe(409);
});

test("an audience is found by known fields only", async () => {
  const preview = async (filters: unknown) =>
    (await staff.get(`${address}/preview_users`, { filters_in_json: JSON.stringify(filters) })).response;
  const filter = (field: string, value: unknown) => ({ type: "filter", field, value });
  // "tset.aroviK" is turned round to ".kivora.test", which equals the last 12 characters of the
  // domain with a dot before it. The spaces around "parent" are trimmed.
  const { response } = await preview([filter("domain", "tset.aroviK"), filter("role", " parent ")]);
  expect(response.count).toBeGreaterThan(1);
  expect(response.results[0].email).toContain("@kivora.test");
  // This becomes ".kivora", but the last 7 characters of ".kivora.test" are "ra.test": a domain
  // must match from its end.
  expect((await preview([filter("domain", "aroviK")])).response.count).toBe(0);
  // In turn: no list, an empty list, an entry that is no filter, SQL in place of a field, and a
  // name that every object inherits and that must not pass for a known field.
  for (const wrong of [{}, [], ["x"], [filter("1 = 1 OR email", "x")], [filter("constructor", "x")]]) {
    expect([wrong, (await preview(wrong)).status]).toEqual([wrong, "error"]);
  }
});

test("a payload without a role or with a lost post is refused before anybody is written down", async () => {
  const filters_in_json = '[{"type":"filter","field":"role","value":"teacher"}]';
  const refusal = async (changes: Partial<PushPayload>) =>
    (await build({ filters_in_json }, changes)).error_dict!.error_message;
  // Here the platform and the role are both missing, and the role is named first. The next call
  // leaves only the platform missing.
  expect(await refusal({ send_to_ios: false, user_role: "" })).toMatch(/user role/);
  expect(await refusal({ send_to_ios: false })).toMatch(/platform/);
  expect(await refusal({ payload_item_id: "item.lost" })).toMatch(/item\.lost/);
  expect(service.db.count("SELECT count(*) FROM push_recipient WHERE person_id = 'person.sofia'")).toBe(0);
  const task_id = "task.lost";
  expect((await staff.get(`${address}/get_task_stats`, { task_id })).outcome).toBe(404);
});
