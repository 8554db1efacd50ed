/*
 * Runs the staff routes for notifications against one test service, whose database, outbox and
 * settings all tests share. A comment by the co-teacher on a demo post, written before the first
 * test, is what most of them look for. The order matters: one test switches the service to debug
 * and takes the families' notification away, so tests that need it stand before that one. Whatever
 * else a test changes on the post it has to put back.
 */
import { expect, test } from "vitest";
import type {
  NotificationList,
  NotificationStats,
  SendingReport,
  StaffNotificationPage,
} from "../../../src/core/records/staff_notifications";
import { demoItemId } from "../../journal/demo";
import { listNews, type Reader } from "../../notifications/news";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const { db, outbox } = service;
const staff = kivora.as(DEMO.staff);
const item = { item_id: demoItemId(1) };
// The marks in the text are there on purpose: later tests check that they arrive as typed
// characters, in the list, in the mail and on the page.
await kivora.as(DEMO.coteacher).post("/api/item/add_comment", { ...item, comment_text: "<i>Well</i> done" });

/**
 * The params come last, so a test can add paging or ask about another post.
 */
const about = async (params: object = item) =>
  (await staff.get<StaffNotificationPage>("/api/admin/item_notifications", { ...item, ...params })).response;

/** That of the comment, as families have heard it. */
async function familyNotification() {
  const { notifications } = await about();
  // The first match is taken, and the assertion fails the calling test if families have no such
  // notification left.
  return notifications.find(({ type, user_role }) => type === "COMMENT" && user_role === "parent")!;
}

/**
 * Without person_id it goes to all readers; only the silent push names one.
 */
const send = (type: string, notification_id: string, person_id?: string) =>
  staff.post<SendingReport>("/api/admin/util/send_notification", { notification_id, type, person_id });

test("a comment is one notification for each role, and whoever wrote it hears nothing", async () => {
  const { notifications, count } = await about();
  // The newest come first, so the first three are the new comment's, one for each role, even if
  // the demo post has older comments.
  const ofComment = notifications.filter(({ type }) => type === "COMMENT").slice(0, 3);
  expect(new Set(ofComment.map(({ user_role }) => user_role))).toEqual(
    new Set(["teacher", "student", "parent"]),
  );
  expect(JSON.stringify(ofComment.map((one) => one.notify_people))).not.toContain(DEMO.coteacher);
  expect(ofComment[0]).toMatchObject({
    visible_to_user: true,
    related_class: { class_id: DEMO.room12 },
    related_comments: [{ author: { display_name: "Jonas Lindqvist" }, text: "<i>Well</i> done" }],
  });
  const [second] = (await about({ count: 1, start: 1 })).notifications;
  // The count covers all pages, although this one holds a single row. Comparing it with the length
  // of the first list works as long as the post's news fit into the default page of 25.
  expect([second!.id, count]).toEqual([notifications[1]!.id, notifications.length]);
});

test.each<Reader["role"]>(["teacher", "student", "parent"])(
  "staff see what a %s reads, and nobody hears of a new kind unasked",
  async (role) => {
    const personId = { teacher: DEMO.teacher, student: "person.felix", parent: DEMO.family }[role];
    const class_id = DEMO.room12;
    // Written straight into the table, as a kind that the code doesn't know. It stays there for
    // the later tests, and each of the three roles adds one more.
    db.put("news", { kind: "rumour", class_id, ...item, news_date: service.now() });
    const { rows } = listNews(db, { role, personId, classId: role === "parent" ? "" : class_id });
    expect(rows.map(({ kind }) => kind as string)).not.toContain("rumour");
    const asked = { user_id: personId, user_role: role, class_id, count: 100 };
    const { response } = await staff.get<NotificationList>("/api/admin/class_notifications", asked);
    const heard = response.notifications.filter((one) => one.visible_to_user).map(({ id }) => id);
    // Staff ask for up to 100, which may reach further back than the reader's own page. So only
    // the beginning is compared, and in order.
    expect(heard.slice(0, rows.length)).toEqual(rows.map((row) => `notification.${row.news_id}.${role}`));
    // The rows do exist under this kind, so an empty answer shows that an unknown kind is left out
    // even when it is asked for by name.
    const all = await staff.get<NotificationList>("/api/admin/search_notifications", { type: "RUMOUR" });
    expect(all.response.notifications).toEqual([]);
  },
);

test("what was hidden since is marked, and isn't sent again", async () => {
  const { id, notify_people } = await familyNotification();
  const name = notify_people[0]!.display_name;
  expect((await send("email", id)).response.results).toContain(`Sent to ${name}.`);
  // The mail is plain text, so the typed angle brackets stand in it unescaped.
  expect(outbox.to("family@kivora.test")!.text).toContain("“<i>Well</i> done”");
  // Hiding the post after the notification went out leaves it in the staff's list, but no longer
  // visible to its reader.
  db.run("UPDATE item SET is_private = 1 WHERE item_id = @item_id", item);
  const { response } = await staff.get<NotificationList>("/api/admin/class_notifications", {
    user_id: notify_people[0]!.person_id,
    user_role: "parent",
    count: 100,
  });
  expect(response.notifications.find((one) => one.id === id)).toMatchObject({ visible_to_user: false });
  expect((await send("email", id)).response.results).toContain(`${name} can't see it any more.`);
  // The next tests send to the same family and need the post visible again.
  db.run("UPDATE item SET is_private = 0 WHERE item_id = @item_id", item);
});

test("nobody is reached in a way that they don't want", async () => {
  const { id, notify_people } = await familyNotification();
  const { results } = (await send("sms", id)).response;
  // Each reader gets a line of their own, in the order of notify_people, and being turned down by
  // all of them is still a successful answer.
  expect(results).toEqual(notify_people.map(({ display_name }) => `${display_name} gets no text messages.`));
  expect((await send("pigeon", id)).outcome).toBe(400);
  // The teacher isn't among the readers of the families' notification, so a silent push to them is
  // refused, while the parent gets it.
  expect((await send("parent_silent_push", id, DEMO.teacher)).outcome).toBe(400);
  expect((await send("parent_silent_push", id, DEMO.family)).response.results).toBe(
    "Sent to Rosa Marchetti.",
  );
});

test("a mail is shown as its reader gets it, where it can do nothing", async () => {
  const { id } = await familyNotification();
  const address = (viewer: string) =>
    `/admin/pages/notification/email?notification_id=${id}&viewer_user_id=${viewer}`;
  const page = await staff.fetch(address(DEMO.family));
  // On the page the same text is escaped, so the marks show as characters and don't turn the word
  // italic.
  expect(await page.text()).toContain("“&lt;i&gt;Well&lt;/i&gt; done”");
  expect(page.headers.get("content-security-policy")).toContain("sandbox");
  expect((await staff.fetch(address(DEMO.teacher))).status).toBe(400);
});

test("on a test system a notification can be taken from those with one role", async () => {
  const { id } = await familyNotification();
  // Called three times for three answers: 409 outside debug, OK once it is switched on, and 404
  // when there is nothing left to remove.
  const remove = async () =>
    (await staff.post("/api/admin/util/delete_notification", { notification_id: id })).outcome;
  expect(await remove()).toBe(409);
  // Never switched back, so the tests below run in debug, too.
  service.settings.isDebug = true;
  const before = await about();
  const familySees = async () =>
    JSON.stringify((await kivora.as(DEMO.family).get("/api/person/parent/notifications")).response);
  expect(await familySees()).toContain("Well");
  expect(await remove()).toBe("OK");
  expect(await familySees()).not.toContain("Well");
  // Exactly one fewer: those of teachers and students about the same comment remain.
  expect((await about()).count).toBe(before.count - 1);
  expect(await remove()).toBe(404);
});

test("the totals are those of the lists", async () => {
  const { response } = await staff.get<NotificationStats>("/api/admin/util/notification_stats");
  const { num_notifications, count_by_type } = response.result_total;
  expect(count_by_type.reduce((sum, { doc_count }) => sum + doc_count, 0)).toBe(num_notifications);
  const row = response.count_table_rows.find(({ type }) => type === "CONNECTION")!;
  const { notifications } = (
    await staff.get<NotificationList>("/api/admin/search_notifications", { type: row.type, count: 100 })
  ).response;
  // Holds while there are at most 100 connections, the most that one list returns.
  expect(notifications).toHaveLength(row.total_count);
});

test.each([
  ["/api/admin/person_notifications", { person_id_or_email: "teacher@kivora.test" }, "person"],
  ["/api/admin/org_notifications", { org_id: DEMO.school }, "org"],
])("%s", async (path, params, name) => {
  const { response } = await staff.get(path, params);
  expect([response.count > 0, name in response]).toEqual([true, true]);
  // The same parameter names, each with the value x, which fits no person and no school.
  const nobody = Object.fromEntries(Object.keys(params).map((key) => [key, "x"]));
  expect((await staff.get(path, nobody)).outcome).toBe(404);
});
