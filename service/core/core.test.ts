/*
 * Runs the whole service and asks it over HTTP, as demo people, as class devices or as a visitor,
 * about sign-in, flags, tasks, limits on requests and start-up. One service is started before the
 * first test and shared by those that follow, so rows, mails and flag values that a test leaves
 * behind are still there for the next. Several tests therefore take back what they changed, or
 * compare with what an earlier step left. Where the reply alone can't show the effect, they look
 * into the database or the outbox. The tests of start-up call the server's own start function,
 * with ports and folders chosen to collide or to fit.
 */
import { once } from "node:events";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { createServer, get } from "node:http";
import type { AddressInfo } from "node:net";
import { networkInterfaces, tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { DEMO } from "../people/demo";
import { startServer } from "../server";
import { endSession, findSession } from "../sessions";
import { readSettings } from "../settings";
import { startTestService } from "../test_service";
import { setFeatureFlag } from "./feature_flags";
import { settleBrokenTasks, startTask } from "./tasks";

const kivora = await startTestService();
const { service, visitor } = kivora;

test("a token says who is signed in: a person, a class, or a student picked on the class's device", async () => {
  // Gives the ids of the person and the class as a pair. The service sends null for a missing one,
  // which the optional chaining turns into undefined, so the expectations below say undefined.
  const ask = async (caller: typeof visitor) => {
    const { response } = await caller.get("/api/auth/auth_or_class_user_info");
    return [response.auth_user?.person_id, response.auth_class?.class_id];
  };
  expect(await ask(kivora.as(DEMO.teacher))).toEqual([DEMO.teacher, undefined]);
  expect(await ask(kivora.asClass(DEMO.room3))).toEqual([undefined, DEMO.room3]);
  // A device with a picked student has a session of the kind "class" that also carries a person's
  // id, so both halves are filled.
  expect(await ask(kivora.asClass(DEMO.room3, "person.obi"))).toEqual(["person.obi", DEMO.room3]);
  // Whoever holds the device learns no addresses by picking names.
  const club = kivora.asClass(DEMO.readingClub, DEMO.student);
  const { auth_user } = (await club.get("/api/auth/auth_or_class_user_info")).response;
  expect([auth_user.display_name, auth_user.email]).toEqual(["Mateo Herrera", undefined]);
  // Somebody who learns there is nothing else on it, whatever they are elsewhere.
  const adult = { class_id: DEMO.room12, person_id: DEMO.twoSchools };
  // The device may pick only students of its class, so the adult joins Room 12 as one for a while.
  // The row is deleted further down, before other tests use the class.
  service.db.put("class_member", { ...adult, role: "student", join_date: 1 });
  const device = kivora.asClass(DEMO.room12, DEMO.twoSchools);
  expect((await device.get("/api/auth/auth_or_class_user_info")).response.auth_user).toMatchObject({
    roles: ["student"],
    attends_ids: [DEMO.room12],
    teaches_ids: [],
    org_teaches_orgs_ids: [],
  });
  // Picking a name doesn't give the device what the person's own sign-in may do: a personal
  // setting stays out of reach.
  const silence = await device.post("/api/person/update_push_notification_settings", { enabled: "false" });
  expect(silence.outcome).toBe(403);
  const own = { prompt_id: "prompt.own" };
  service.db.put("activity", {
    ...own,
    author_id: DEMO.twoSchools,
    state: "library",
    share_token: "own",
    create_date: 1,
    publish_date: 1,
  });
  // The same activity is asked for twice: its author's own sign-in gets it, and the device that
  // has picked the author is refused.
  const read = async (caller: typeof visitor) => (await caller.get("/api/prompt", own)).outcome;
  expect([await read(kivora.as(DEMO.twoSchools)), await read(device)]).toEqual(["OK", 403]);
  service.db.run("DELETE FROM class_member WHERE class_id = @class_id AND person_id = @person_id", adult);
  // A student of another class, and a teacher: the device may act for neither.
  expect(await ask(kivora.asClass(DEMO.room3, "person.felix"))).toEqual([undefined, DEMO.room3]);
  expect(await ask(kivora.asClass(DEMO.room3, DEMO.coteacher))).toEqual([undefined, DEMO.room3]);
});

test("students belong to their school in the holidays, too, when all their classes have ended", async () => {
  // Any date in the past ends the class, and null opens it again, which the last step does for the
  // tests that follow.
  const endClub = (archive_date: number | null) =>
    service.db.change("class", { class_id: DEMO.readingClub, archive_date });
  endClub(1);
  const { response } = await kivora.as(DEMO.student).get("/api/auth/auth_or_class_user_info");
  // No class is left to attend, yet the school is still listed, so membership of a school can't be
  // worked out from attends_ids.
  expect(response.auth_user).toMatchObject({ attends_ids: [], student_active_org_ids: [DEMO.school] });
  endClub(null);
});

test("only its owner's sign-in ends with a token, and at once", async () => {
  // Two sign-ins of one teacher, each with its own token. Logging out ends a session, not a
  // person, so the second must go on working.
  const [here, there] = [kivora.as(DEMO.teacher), kivora.as(DEMO.teacher)];
  expect((await here.post("/api/auth/logout", { reason: "test" })).outcome).toBe("OK");
  expect((await here.get("/api/person/profile")).outcome).toBe(610);
  // This request is answered even with an ended token: without a session both ids are null, where
  // the profile above was refused.
  expect((await here.post("/api/auth/is_token_valid")).response).toEqual({
    auth_user_id: null,
    auth_class_id: null,
  });
  expect((await there.get("/api/person/profile")).response.display_name).toBe("Priya Raghunathan");
  // Without a session there is nothing to end, and that is no error.
  expect((await visitor.post("/api/auth/logout")).outcome).toBe("OK");
});

test("flags answer everybody, and the narrower value wins", async () => {
  const teacher = kivora.as(DEMO.teacher);
  // The values lie over each other: 100 for everybody, 200 for the school, later 300 for the
  // teacher. With the school named, the teacher gets 200 and then 300.
  setFeatureFlag(service, "feed-thumbnail-size", 100);
  setFeatureFlag(service, "feed-thumbnail-size", 200, { scope_id: DEMO.school });
  const size = async (caller: typeof visitor, org_id?: string) =>
    (await caller.get("/api/app/features", { org_id })).response["feed-thumbnail-size"];
  expect(await size(visitor)).toBe(100);
  expect(await size(teacher, DEMO.school)).toBe(200);
  // The family names the school as well but still gets 100. featureFlags applies whatever school
  // it is handed, so this one has to be dropped before it is called.
  expect(await size(kivora.as(DEMO.family), DEMO.school)).toBe(100);
  setFeatureFlag(service, "feed-thumbnail-size", 300, { scope_id: DEMO.teacher });
  expect(await size(teacher, DEMO.school)).toBe(300);
  // Nobody has stored a value for this flag; the role of the staff member alone switches it on.
  expect((await kivora.as(DEMO.staff).get("/api/app/features")).response["view-support-dashboard"]).toBe(
    true,
  );
});

test("a log report may fill the longest address", async () => {
  // Each "é" becomes "%C3%A9" in the address, so 1000 letters make 6000 characters.
  const msg = `${"é".repeat(1000)}`;
  expect(
    (await visitor.fetch(`/api/debug/log?level=error&msg=${encodeURIComponent(msg)}`, { method: "POST" }))
      .status,
  ).toBe(200);
  // The query names no row, so the test counts on no earlier report in the shared database.
  expect(service.db.get("SELECT level, message FROM client_log")).toEqual({ level: "error", message: msg });
});

test("a task is followed by its owner alone, and can send its result by mail", async () => {
  let finish = (_result: object) => {};
  const { task_info_id } = startTask(service, {
    personId: DEMO.teacher,
    pollingInterval: 1000,
    // The task stays unfinished until the test calls finish, so its state can be looked at while
    // it runs.
    work: () => new Promise((done) => (finish = done)),
  });
  const teacher = kivora.as(DEMO.teacher);
  expect((await teacher.get("/api/task_info/poll", { task_info_id })).response.status).toBe("PROCESSING");
  expect((await kivora.as(DEMO.coteacher).get("/api/task_info/poll", { task_info_id })).outcome).toBe(403);
  const mode = { task_info_id, task_mode: "EMAIL_RESULTS" };
  // Asked for while the task runs, the mail can't go out yet; the reply only says that the work
  // continues.
  expect((await teacher.post("/api/task_info/update_task_info_mode", mode)).response.task_info.status).toBe(
    "PROCESSING",
  );
  finish({ download_url: "/files/x.zip" });
  // Waits until the running tasks have been dealt with to the end; only then is the mail in the
  // outbox.
  await Promise.all(service.running);
  expect(service.outbox.to("teacher@kivora.test")?.link).toBe("/files/x.zip");
  const { task_info } = (await teacher.post("/api/task_info/update_task_info_mode", mode)).response;
  expect(JSON.parse(task_info.result as string)).toEqual({ download_url: "/files/x.zip" });

  // Whoever stays gets it with the reply, which doesn't reach a tab that was closed.
  for (const [is_gone, link] of [
    [false, "/files/x.zip"],
    [true, "/files/y.zip"],
  ] as const) {
    // This work is done at once, so the task has already ended when its owner asks for mail.
    const work = () => Promise.resolve({ download_url: "/files/y.zip" });
    const ended = startTask(service, { personId: DEMO.teacher, work });
    await Promise.all(service.running);
    const left = { ...mode, task_info_id: ended.task_info_id, is_gone };
    await teacher.post("/api/task_info/update_task_info_mode", left);
    // With is_gone false the newest mail is still the old one with x.zip, so none was sent. With
    // is_gone true a mail with y.zip has arrived.
    expect(service.outbox.to("teacher@kivora.test")?.link).toBe(link);
  }
});

test("who left before a task failed hears of it by mail, also when the service itself broke off", async () => {
  const start = (work: () => Promise<void>) =>
    startTask(service, { personId: DEMO.coteacher, pollingInterval: 1000, work }).task_info_id;
  const leave = (task_info_id: string) =>
    kivora
      .as(DEMO.coteacher)
      .post("/api/task_info/update_task_info_mode", { task_info_id, task_mode: "EMAIL_RESULTS" });
  // Counts over the whole outbox, so the 2 at the end is the one mail of the first task and one
  // more for the second.
  const countMails = () =>
    service.outbox.mails.filter(({ text }) => text.includes("could not be made")).length;

  vi.spyOn(console, "error").mockImplementation(() => {});
  const failed = start(() => Promise.reject(new Error("No")));
  await Promise.all(service.running);
  await leave(failed);
  // Leaving a second time must not send a second mail.
  await leave(failed);
  expect(countMails()).toBe(1);

  await leave(start(() => new Promise(() => {})));
  // Plays a service that stopped in the middle: the task is still stored, but nothing runs it any
  // more. Its work never settles, so if it stayed in this collection, later tests that wait for
  // all running tasks would hang.
  service.running.clear();
  settleBrokenTasks(service);
  expect(countMails()).toBe(2);
});

test("a task whose person is deleted, or that ends on a full disk, ends alone", async () => {
  // The spy may still hold calls from the test before. They are cleared, as the check below
  // expects none at all.
  const errors = vi
    .spyOn(console, "error")
    .mockClear()
    .mockImplementation(() => {});
  const start = (personId: string) => {
    let finish = () => {};
    const work = () => new Promise<void>((done) => (finish = done));
    const { task_info_id } = startTask(service, { personId, pollingInterval: 1000, work });
    // The resolver is copied into the result here, so this works only because startTask calls work
    // before it returns. Were work called later, the caller would get the empty function and the
    // task would never end.
    return { task_info_id, finish };
  };
  service.db.put("person", { person_id: "person.leaver", display_name: "Leaver", create_date: 0 });
  const { finish } = start("person.leaver");
  service.db.run("DELETE FROM person WHERE person_id = 'person.leaver'");
  finish();
  await Promise.all(service.running);
  expect(errors).not.toHaveBeenCalled();

  const teacher = kivora.as(DEMO.teacher);
  const last = start(DEMO.teacher);
  // From here each write through change fails, while reading still works.
  const disk = vi.spyOn(service.db, "change").mockImplementation(() => {
    throw new Error("database or disk is full");
  });
  last.finish();
  await Promise.all(service.running);
  const poll = async () =>
    (await teacher.get("/api/task_info/poll", { task_info_id: last.task_info_id })).response.status;
  // The row can't be updated now, yet the owner learns that the work is done, so the poll doesn't
  // depend on the stored status alone.
  expect(await poll()).toBe("SUCCEED");
  disk.mockRestore();
  const stored = () =>
    service.db.column("SELECT status FROM task WHERE task_info_id = @id", { id: last.task_info_id });
  // Once writing works again the status reaches the row, but not at a fixed moment, so the check
  // is repeated until it fits.
  await expect.poll(stored).toEqual(["SUCCEED"]);
  errors.mockRestore();
});

test("a push token is forgotten only by who knows its person too", async () => {
  await kivora.as(DEMO.teacher).post("/api/auth/register_gcm_token", { gcm_token: "t1" });
  const count = () => service.db.count("SELECT count(*) FROM push_token WHERE token = 't1'");
  // A visitor may do this without signing in, so token and person have to match together: the
  // wrong person leaves the row, the right one removes it.
  await visitor.post("/api/auth/unregister_gcm_token", { gcm_token: "t1", person_id: DEMO.family });
  expect(count()).toBe(1);
  await visitor.post("/api/auth/unregister_gcm_token", { gcm_token: "t1", person_id: DEMO.teacher });
  expect(count()).toBe(0);
});

test("a body that never ends is cut off", async () => {
  const send = (caller: typeof visitor, path: string) => {
    const body = new ReadableStream({
      // Hands over another million bytes whenever the reader wants more and never closes, so a
      // reply can come only if the server stops reading by itself.
      pull: (controller) => controller.enqueue(new Uint8Array(1_000_000).fill(97)),
    });
    // Node's fetch demands "half" for a body that is a stream; the cast is there because the type
    // may not know the field.
    return caller.fetch(path, { method: "POST", body, duplex: "half" } as RequestInit);
  };
  // Requests under /api tell the error inside the JSON, so the code is read from there; the other
  // two paths show it as the HTTP status.
  expect((await (await send(visitor, "/api/debug/log")).json()).error_dict.error_code).toBe(413);
  expect((await send(kivora.as(DEMO.teacher), "/kv2_gql")).status).toBe(413);
  expect((await send(visitor, "/outside/google/accounts")).status).toBe(413);
});

test("who asks for the head of a reply gets no text, and no error", async () => {
  const replies = ["/is_ok", "/outbox", "/api/nowhere"].map((path) =>
    fetch(kivora.url + path, { method: "HEAD" }),
  );
  expect((await Promise.all(replies)).map(({ status }) => status)).toEqual([200, 200, 404]);
});

test("a foreign name that leads here gets nothing", async () => {
  const { port } = new URL(kivora.url);
  const status = await new Promise((done) => {
    // The connection goes to this machine while the Host header names another site, as happens
    // when a foreign name resolves to 127.0.0.1.
    get({ host: "127.0.0.1", port, path: "/outbox", headers: { host: "elsewhere.test" } }, (reply) =>
      done(reply.statusCode),
    );
  });
  expect(status).toBe(421);
});

test("a second start leaves the first one's port and data alone", async () => {
  const { port, dataFolder } = service.settings;
  await expect(startServer({ port, dataFolder: "/nowhere" })).rejects.toThrow(`Port ${port} is taken`);
  // Port 0 lets the system pick a free one, so only the folder can be in the way.
  await expect(startServer({ port: 0, dataFolder })).rejects.toThrow("Another Kivora is using the data");
});

const hasIPv6 = Object.values(networkInterfaces()).some((all) =>
  all?.some(({ address }) => address === "::1"),
);

test.skipIf(!hasIPv6)("a program that browsers would find in Kivora's place is in its way", async () => {
  // Listens on the IPv6 loopback alone. A start that tried only the IPv4 address could succeed,
  // though "localhost" may lead a browser to the other program.
  const other = createServer().listen(0, "::1");
  await once(other, "listening");
  const { port } = other.address() as AddressInfo;
  const { dataFolder } = service.settings;
  await expect(startServer({ port, dataFolder })).rejects.toThrow(`Port ${port} is taken`);
  other.close();
});

test("a folder that can't hold the data is named", async () => {
  const dataFolder = join(service.settings.dataFolder, "no_folder");
  // A file stands where the folder should be, so no folder can be made there.
  await writeFile(dataFolder, "");
  await expect(startServer({ port: 0, dataFolder })).rejects.toThrow("can't keep its data in");
});

test("the page reaches the services to which its build reports, and no others", async () => {
  const folder = await mkdtemp(join(tmpdir(), "kivora-page-"));
  await writeFile(join(folder, "index.html"), "");
  vi.stubEnv("VITE_MONITORING_URL", "https://watching.test/kivora");
  const { url, stop } = await startServer({ port: 0, dataFolder: join(folder, "data") }, { page: folder });
  const policy = (await fetch(url)).headers.get("content-security-policy");
  // The server must stop before its folder is removed, as its data lies inside.
  await stop();
  vi.unstubAllEnvs();
  await rm(folder, { recursive: true });
  // The pattern stays within the one directive, as it can't cross a semicolon. It expects the
  // origin alone, without the path "/kivora".
  expect(policy).toMatch(/connect-src [^;]* https:\/\/watching\.test;/);
});

test("settings that were left empty count as none", () => {
  expect(readSettings({ PORT: "", KIVORA_DATA: "" })).toEqual(readSettings({}));
});

test("people go on reading when the disk is full", async () => {
  // The caller is made before writing fails, so that only the request itself meets the full disk.
  const teacher = kivora.as(DEMO.teacher);
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(service.db, "change").mockImplementation(() => {
    throw new Error("database or disk is full");
  });
  expect((await teacher.get("/api/person/profile")).outcome).toBe("OK");
  vi.restoreAllMocks();
});

test("an ended session is unknown, though its row named a person", () => {
  const { token } = kivora.as(DEMO.family);
  // endSession takes the id of the session and not the token, so the session is looked up first,
  // which also shows that it was known until then.
  endSession(service, findSession(service, token!)!.sessionId);
  expect(findSession(service, token!)).toBeNull();
});
