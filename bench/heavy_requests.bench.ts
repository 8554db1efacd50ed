import { execFile } from "node:child_process";
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { Worker } from "node:worker_threads";
import { zipSync } from "fflate";
import sharp from "sharp";
import type { Values } from "../service/database/database";
import { DEMO, DEMO_PASSWORD } from "../service/people/demo";
import { addMessage } from "../service/messaging/messages";
import { startServer } from "../service/server";
import type { Service } from "../service/service";
import { startSession } from "../service/sessions";
import { STUDENT_SEPARATOR } from "../src/core/records/class_students";
import type { AssetUploadGrant } from "../src/core/records/uploads";
import type { Bench, Row } from "./bench";
import { fillClass } from "./full_class";
import { OwnService } from "./own_service";

const LONGEST_WAIT = 200;
const MOST_MEMORY = 300;
const SCHOOLS = 100_000;
const STUDENTS = 40_000;
const MESSAGES_SENT = 100_000;
const CLASSES = 200;
const POSTS = 60_000;

/** `ONLY="sign-ins" npm run bench -- heavy_requests` measures the cases with these words. */
const { ONLY = "" } = process.env;

/** What somebody asks for who means ill, or has very much: others go on working meanwhile. */
export default {
  name: "Requests that are as heavy as they can be",
  async run() {
    const dataFolder = mkdtempSync(join(tmpdir(), "kivora-heavy-"));
    const kivora = await startServer({ port: 0, dataFolder });
    const filled = fill(kivora.service);
    await kivora.stop();
    const rows: Row[] = [];
    try {
      for (const what of Object.keys(ATTACKS).filter((name) => name.includes(ONLY))) {
        // Each has a fresh one, as memory is given back late.
        const service = new OwnService(dataFolder);
        await service.start();
        try {
          rows.push(...(await measure(service, filled, what)));
        } finally {
          await service.kill();
        }
      }
      return rows;
    } finally {
      rmSync(dataFolder, { recursive: true, force: true });
    }
  },
} satisfies Bench;

type Caller = "visitor" | "teacher" | "tablet" | "family" | "administrator" | "staff";

interface Sent {
  path: string;
  as?: Caller;
  method?: string;
  headers?: Record<string, string>;
  body?: Uint8Array<ArrayBuffer> | string;
}

interface Attacker {
  /** All at once. Answers the beginnings of what came back. */
  send(...requests: Sent[]): Promise<string[]>;
  /** Waits until the work that a request began has ended, too. */
  finish(request: Sent): Promise<unknown>;
  /** Has so many sockets listen as a teacher, with all that one may listen to. Answers how to wait for what each hears. */
  listen(sockets: number, query: string): Promise<() => Promise<unknown>>;
}

/** What others wait for, where that isn't a look at their class; the limit when it takes longer by itself. */
const OTHERS: Record<string, { ask(filled: Filled, run: number): Sent; limit: number }> = {
  "2,000 sign-ins at once": {
    ask: () => form("/api/auth/login", { email: "coteacher@kivora.test", password: DEMO_PASSWORD }),
    limit: 1000,
  },
  "300 sizes of a picture": {
    ask: ({ picture }, run) => ({ path: `/files/${picture}?w=${100 + run}` }),
    limit: 500,
  },
};

const room12 = `class_id=${DEMO.room12}`;

const ATTACKS: Record<string, (attacker: Attacker) => Promise<unknown>> = {
  "a zip of 200 KB that holds 200 MB": ({ send }) =>
    send(zipped({ "item.json": manifest(), "canvas.json": new Uint8Array(200_000_000) })),
  "a page with two million objects": ({ send }) =>
    send(
      zipped({ "item.json": manifest(), "canvas.json": Buffer.from(`{"objects":[${repeated("{}", 2e6)}]}`) }),
    ),
  "the largest page that is taken, opened again": async ({ send }) => {
    const segments = repeated('["Q",10.123,20.234,11.345,21.456]', 60);
    const stroke = `{"type":"path","left":1,"top":2,"stroke":"#ff0000","path":[${segments}]}`;
    const canvas = Buffer.from(`{"objects":[${repeated(stroke, 1400)}]}`);
    const [posted] = await send(zipped({ "item.json": manifest(), "canvas.json": canvas }));
    const [itemId] = /item\.[0-9a-f-]{36}/.exec(posted!)!;
    const address = `/api/item_v2?item_id=${itemId}&load_content=1&user_id=person.felix`;
    return send({ path: address, as: "tablet" });
  },
  "a small zip in which 83 pages name one canvas": ({ send }) => {
    const objects = repeated('{"type":"path","path":[["M",1,2]]}', 19_000);
    const canvas = Buffer.from(`{"objects":[${objects}],"a":"${"a".repeat(2_300_000)}"}`);
    return send(zipped({ "item.json": manifest(83), "canvas.json": canvas }));
  },
  "40 widths of the largest picture": async ({ send }) => {
    const name = await uploadPicture(send, 7000);
    return send(...each(40, (index) => ({ path: `/files/${name}?w=${100 + index * 90}` })));
  },
  "300 sizes of a picture": async ({ send }) => {
    const name = await uploadPicture(send, 1900);
    return send(...each(300, (index) => ({ path: `/files/${name}?w=${500 + index * 4}` })));
  },
  "2,000 sign-ins at once": ({ send }) =>
    send(...each(2000, (index) => form("/api/auth/login", { email: `${index}@kivora.test`, password: "x" }))),
  "200,000 names for a class": ({ send }) =>
    send({
      ...form("/api/class/bulk_add_students", {}),
      as: "teacher",
      body: `${room12}&student_names=${encodeURIComponent(each(200_000, (index) => `Student ${index}`).join(STUDENT_SEPARATOR))}`,
    }),
  "10 MB for a sign-in page": ({ send }) =>
    send({ ...form("/outside/google/accounts", {}), body: "a=1&".repeat(2_500_000) }),
  "a search among 100,000 schools": ({ send }) =>
    send({ path: "/api/school/school_search?school_name=springfield+9" }),
  "a megabyte of spaces from a visitor": ({ send }) =>
    send({ ...form("/api/debug/log", {}), body: `msg=${"+a".repeat(490_000)}` }),
  "the longest form": ({ send }) =>
    send({
      ...form("/api/class/edit", {}),
      as: "teacher",
      body: `${room12}&x=${"QUJD%2B".repeat(1_420_000)}`,
    }),
  "a million records as JSON": ({ send }) =>
    send({ ...form("/api/class/edit", {}), as: "teacher", body: `{"x":[${repeated("{}", 1e6)}]}` }),
  "the longest answer to a query for messages": ({ send }) => send(query("teacher", ALL_MESSAGES)),
  "ten nested queries at once": ({ send }) => {
    const nested = `{ conversation(input: { conversationId: "${CHAT}" }) { ... on ConversationPayload {
      conversation { ${MESSAGES_OF_MESSAGES} } } } }`;
    return send(...each(10, () => query("teacher", nested)));
  },
  "nested subscriptions that hear of a message": async ({ send, listen }) => {
    const hear = await listen(
      2,
      `subscription { newMessages(input: { personId: "${DEMO.teacher}" }) {
         ... on NewMessage { message { conversationEdge { conversation { ${MESSAGES_OF_MESSAGES} } } } } } }`,
    );
    const message = `{ conversationId: "${CHAT}", content: "Hello!", tempId: "${randomUUID()}" }`;
    await send(query("family", `mutation { sendMessage(input: ${message}) { __typename } }`));
    return hear();
  },
  "a query of 900 fragments": ({ send }) => {
    const names = each(900, (index) => `f${index}`);
    const fragments = names.map((name) => `fragment ${name} on Query { __typename }`);
    return send(
      query("teacher", `{ ${names.map((name) => `...${name}`).join(" ")} } ${fragments.join(" ")}`),
    );
  },
  "thirty queries that name one field 600 times": ({ send }) =>
    send(
      ...each(30, () =>
        query("teacher", `{ ${"conversationsSearch(input: {}) { __typename } ".repeat(600)} }`),
      ),
    ),
  "thirty looks at a large school at once": ({ send }) =>
    send(
      ...each(30, () => ({ path: `/api/org/overview?org_id=${DEMO.school}`, as: "administrator" as const })),
    ),
  "a picture of nothing but spaces": ({ send }) =>
    send({
      ...form("/api/class/upload_icon_photo", {}),
      as: "teacher",
      body: `${room12}&image_data=${"+".repeat(9_900_000)}`,
    }),
  "the journal of a whole class as a zip": ({ finish }) => finish(JOURNAL),
  "the same zip, forty times": async ({ send }) => {
    await send(...each(40, () => JOURNAL));
    await pause(10_000);
  },
  "200 posts on paper": ({ finish }) =>
    finish({
      ...form("/api/export/items", { class_id: DEMO.room12, most_recent_only: "true" }),
      as: "teacher",
    }),
  "the progress with all activities": ({ finish }) =>
    finish({ path: `/api/prompt/progress_activity_export?${room12}&${ALWAYS}`, as: "teacher" }),
  "the progress with all skills": ({ finish }) =>
    finish({ path: `/api/skills/progress_skills_export?${room12}&${ALWAYS}`, as: "teacher" }),
  "all students of a large school": ({ send }) =>
    send({ path: `/api/org/all_students?org_id=${DEMO.school}`, as: "administrator" }),
  "figures and notifications for staff": async ({ send }) => {
    await send({ path: "/api/admin/dashboard/stats2", as: "staff" });
    await send({ path: "/api/admin/schools_dashboard", as: "staff" });
    return send({ path: `/api/admin/org_notifications?org_id=${DEMO.school}`, as: "staff" });
  },
};

const JOURNAL: Sent = {
  path: `/api/org/download_journal_zip?org_id=${DEMO.school}&${room12}`,
  as: "administrator",
};

const ALWAYS = "start_date=0&end_date=9999999999";

const MESSAGES = "messagesConnection(page: { first: 1000 }) { edges { message { id content createDate } } }";
const ALL_MESSAGES = `{ conversationsSearch(input: { page: { first: 1000 } }) { ... on ConversationsSearchPayload {
  conversationsConnection { edges { ... on ConversationRecipientEdge { conversation { id ${MESSAGES} } } } } } } }`;

const CHAT = "conv.bean-plants";
/** Of each message those of its conversation, and of each of these again: about a kilobyte, which asks for millions. */
const MESSAGES_OF_MESSAGES = each(8, () => 0).reduce(
  (inner) =>
    `messagesConnection(page: { first: 1000 }) { edges { message { id conversationEdge { conversation { ${inner} } } } } }`,
  "id",
);

const query = (as: Caller, text: string): Sent => ({
  path: "/kv2_gql",
  method: "POST",
  as,
  headers: { "content-type": "application/json" },
  body: JSON.stringify({ query: text }),
});

const repeated = (text: string, count: number) => Array.from({ length: count }, () => text).join();
function each<Item>(count: number, make: (index: number) => Item): Item[] {
  return Array.from({ length: count }, (_, index) => make(index));
}

/** Of one colour, so that it is small however many dots it has. Answers its name. */
async function uploadPicture(send: Attacker["send"], side: number): Promise<string> {
  const blank = { width: side, height: side, channels: 3, background: "#2c7a4b" } as const;
  const picture = new Uint8Array(await sharp({ create: blank }).png().toBuffer());
  const asked = { path: "/api/item/request_asset_upload?file_extension=png", method: "POST" };
  const [grant] = await send({ ...asked, as: "tablet" });
  const { url } = (JSON.parse(grant!) as { response: AssetUploadGrant }).response.upload_request;
  const { pathname } = new URL(url);
  await send({ path: pathname, method: "PUT", body: picture });
  return pathname.split("/")[2]!;
}

function form(path: string, fields: Record<string, string>): Sent {
  const headers = { "content-type": "application/x-www-form-urlencoded" };
  return { path, method: "POST", headers, body: new URLSearchParams(fields).toString() };
}

function manifest(count = 1): Uint8Array {
  const pages = each(count, (index) => `page-${index}`);
  return Buffer.from(
    JSON.stringify({
      item_id: randomUUID(),
      class_id: DEMO.room12,
      item_primary_type: "collection",
      tagged_person_id_list: ["person.felix"],
      sorted_item_page_ids: pages,
      pages: Object.fromEntries(
        pages.map((page) => [page, { action: "update", canvas_json_file_key: "canvas" }]),
      ),
      files: { canvas: { file_name: "canvas.json", action: "update" } },
    }),
  );
}

/** As a tablet of the class sends it, on which nobody has signed in. */
function zipped(entries: Record<string, Uint8Array>): Sent {
  const body = new Uint8Array(zipSync(entries));
  const headers = { "content-type": "application/zip" };
  const path = "/api/item/add_zip?type=new_item&user_id=person.felix";
  return { path, method: "POST", headers, body, as: "tablet" };
}

/** Sends from a thread of its own: what that costs holds up nobody here. */
const SENDER = `
  const { parentPort, workerData } = require("node:worker_threads");
  const texts = workerData.map(async ({ url, ...init }) => (await (await fetch(url, init)).text()).slice(0, 2000));
  Promise.all(texts.map((text) => text.catch(String))).then((texts) => parentPort.postMessage(texts));`;

/** Says that it listens, and then when each subscription has heard something. */
const LISTENER = `
  const { parentPort, workerData: { url, authToken, query, sockets, subscriptions } } = require("node:worker_threads");
  const { WebSocket } = require("ws");
  const heard = Array.from({ length: sockets }, () => new Promise((end) => {
    const socket = new WebSocket(url, "graphql-transport-ws");
    const send = (message) => socket.send(JSON.stringify(message));
    const left = new Set(Array.from({ length: subscriptions }, (_, index) => String(index)));
    socket.on("open", () => send({ type: "connection_init", payload: { authToken } }));
    socket.on("error", end);
    socket.on("close", end);
    socket.on("message", (data) => {
      const { type, id } = JSON.parse(data);
      if (type === "connection_ack") for (const id of left) send({ type: "subscribe", id, payload: { query } });
      left.delete(id);
      if (!left.size) end();
    });
  }));
  setTimeout(() => parentPort.postMessage("listening"), 1000);
  Promise.all(heard).then(() => parentPort.postMessage("heard"));`;

async function measure(service: OwnService, filled: Filled, what: string): Promise<Row[]> {
  const { tokens } = filled;
  const others = OTHERS[what] ?? {
    ask: () => ({ path: `/api/class/info_v2?${room12}` }),
    limit: LONGEST_WAIT,
  };
  let asked = 0;
  const ask = async () => {
    const { path, headers, ...init } = others.ask(filled, asked++);
    const authorization = `Bearer ${tokens.other}`;
    return (
      await fetch(addressOf(service, path), { ...init, headers: { authorization, ...headers } })
    ).text();
  };
  // The first requests wait for scripts.
  for (let run = 0; run < 20; run++) await ask();
  const send: Attacker["send"] = (...requests) =>
    new Promise((resolve, reject) => {
      const workerData = requests.map(({ path, as = "visitor", headers, ...init }) => ({
        ...init,
        url: addressOf(service, path),
        headers: { ...headers, ...(as !== "visitor" && { authorization: `Bearer ${tokens[as]}` }) },
      }));
      new Worker(SENDER, { eval: true, workerData }).once("message", resolve).once("error", reject);
    });
  const finish: Attacker["finish"] = async (request) => {
    const [begun] = await send(request);
    const [taskId] = /task\.[0-9a-f-]{36}/.exec(begun!)!;
    for (;;) {
      const [state] = await send({ path: `/api/task_info/poll?task_info_id=${taskId}`, as: request.as });
      if (!state!.includes('"PROCESSING"')) return state;
      await pause(100);
    }
  };

  const listen: Attacker["listen"] = async (sockets, query) => {
    const url = `${service.url.replace("http", "ws")}/ws`;
    const workerData = { url, authToken: tokens.teacher, query, sockets, subscriptions: 5 };
    const listener = new Worker(LISTENER, { eval: true, workerData });
    await once(listener, "message");
    return () => once(listener, "message").finally(() => listener.terminate());
  };

  const before = await memoryOf(service);
  let [longest, most] = [0, 0];
  // What a service does for the first time takes it longer.
  for (const isFirst of [true, false]) {
    let isOver = false;
    const over = ATTACKS[what]!({ send, finish, listen }).finally(() => (isOver = true));
    const watched = (async () => {
      while (!isOver) most = Math.max(most, await memoryOf(service));
    })();
    while (!isOver) {
      const asked = performance.now();
      await ask();
      if (!isFirst) longest = Math.max(longest, performance.now() - asked);
    }
    await Promise.all([over, watched]);
  }
  return [
    { what: `${what}: others wait`, value: longest, unit: "ms", limit: others.limit },
    { what: "  memory that it takes", value: Math.max(0, most - before), unit: "MB", limit: MOST_MEMORY },
  ];
}

/** Stored files have an origin of their own. */
const addressOf = ({ url }: OwnService, path: string) =>
  (path.startsWith("/files/") ? url.replace("localhost", "127.0.0.1") : url) + path;

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

const run = promisify(execFile);

/** In megabytes. Where there is no "ps", as on Windows, nobody knows. */
async function memoryOf({ processId }: OwnService): Promise<number> {
  const asked = run("ps", ["-o", "rss=", "-p", String(processId)]);
  return asked.then(
    ({ stdout }) => Number(stdout) / 1000,
    () => NaN,
  );
}

interface Filled {
  tokens: Record<Exclude<Caller, "visitor"> | "other", string>;
  /** The file of one that the class sees. */
  picture: string;
}

function fill(service: Service): Filled {
  const { db, now } = service;
  fillClass(service);
  db.transaction(() => {
    for (let index = 0; index < SCHOOLS; index++) {
      const school = { name: `School ${index}`, city: "Springfield", country: "US" };
      db.put("school_record", { school_record_id: `school.bench-${index}`, ...school });
    }
    for (let index = 0; index < STUDENTS; index++) {
      const person_id = `person.bench-large-${index}`;
      db.put("person", { person_id, display_name: `Student ${index}`, create_date: now() });
      db.put("class_member", { class_id: DEMO.room3, person_id, role: "student", join_date: now() });
    }
    const room = db.get<Values>("SELECT * FROM class WHERE class_id = @id", { id: DEMO.room3 })!;
    for (let index = 0; index < CLASSES; index++) {
      const class_id = `class.bench-${index}`;
      db.put("class", { ...room, class_id });
      const person_id = `person.bench-large-${index}`;
      db.put("class_member", { class_id, person_id, role: "teacher", join_date: now() });
    }
    const model = db.get<Values>("SELECT * FROM item WHERE item_id = 'item.bench-999'")!;
    for (let index = 0; index < POSTS; index++) {
      const item_id = `item.bench-large-${index}`;
      const class_id = `class.bench-${index % CLASSES}`;
      // An activity has answers of its own class alone.
      const answers = { in_response_to_prompt_id: null };
      db.put("item", { ...model, ...answers, item_id, class_id, create_date: now() - index * 60 });
      db.put("item_person", { item_id, person_id: `person.bench-large-${index % STUDENTS}` });
    }
    for (let index = 0; index < MESSAGES_SENT; index++) {
      const conversation_id = `conv.bench-${Math.floor(index / 100)}`;
      const date = { create_date: now(), last_updated: now() };
      if (index % 100 === 0) {
        db.put("conversation", {
          conversation_id,
          author_id: DEMO.teacher,
          message_count: 100,
          last_number: index + 1e6,
          ...date,
        });
        db.put("conversation_person", { conversation_id, person_id: DEMO.teacher, is_owner: true });
      }
      const message = { message_id: `msg.bench-${index}`, content: "The beans have grown." };
      db.put("message", {
        number: index + 1e6,
        ...message,
        conversation_id,
        author_id: DEMO.teacher,
        ...date,
      });
    }
  });
  db.transaction(() => {
    for (let count = 0; count < 400; count++) {
      addMessage(service, { conversationId: CHAT, authorId: DEMO.family, content: "Hello!" });
    }
  });
  const sessionOf = (personId: string) => startSession(service, { personId, method: "password" });
  return {
    tokens: {
      teacher: sessionOf(DEMO.teacher),
      family: sessionOf(DEMO.family),
      administrator: sessionOf(DEMO.schoolAdmin),
      staff: sessionOf(DEMO.staff),
      tablet: startSession(service, { classId: DEMO.room12, method: "class_code" }),
      other: sessionOf(DEMO.coteacher),
    },
    picture: db.column("SELECT image FROM item_page WHERE image LIKE '%.png' OR image LIKE '%.jpg'")[0]!,
  };
}
