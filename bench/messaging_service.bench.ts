/*
 * Fills a data folder with a school of 10,000 conversations, then runs a service on it and
 * measures that from outside, over HTTP and WebSockets. Questions come first, then the delivery to
 * 500 listening clients, then a kill and a restart after which the same clients have to come back.
 * `measure` drives these steps through `School`, which keeps the tokens, the clients and what each
 * person heard last. The order matters: the restart relies on clients that are connected and on
 * everybody having heard the group message before.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createClient, type Client } from "graphql-ws";
import { WebSocket } from "ws";
import { DEMO } from "../service/people/demo";
import { startServer } from "../service/server";
import type { Service } from "../service/service";
import { startSession } from "../service/sessions";
import { getReconnectionDelay } from "../src/core/api/graphql_socket";
import * as documents from "../src/messaging/graphql/documents";
import { median, percentile, type Bench } from "./bench";
import { OwnService } from "./own_service";

const CONVERSATIONS = 10_000;
const MESSAGES = 200_000;
const PEOPLE = 500;
const RUNS = 30;
const GROUP = "conv.bench-all";

/** A teacher who is part of each fifth conversation of a large school, and 500 people who wait for messages. */
export default {
  name: `Messages of a school with ${CONVERSATIONS} conversations`,
  async run() {
    const dataFolder = mkdtempSync(join(tmpdir(), "kivora-messages-"));
    // This first service only fills the folder. It is stopped before `School` starts another one
    // on the same data, and the tokens are carried over.
    const filled = await startServer({ port: 0, dataFolder });
    const tokens = fillSchool(filled.service);
    await filled.stop();
    const school = new School(dataFolder, tokens);
    try {
      return await measure(school);
    } finally {
      // The service is ended before its folder is removed, also when a measurement threw.
      await school.kill();
      rmSync(dataFolder, { recursive: true, force: true });
    }
  },
} satisfies Bench;

async function measure(school: School) {
  await school.start();
  const rows = [];
  const questions: [what: string, document: string, variables: object][] = [
    ["first page of the list", documents.conversations, { isHidden: false }],
    ["a conversation", documents.ConversationQuery, { conversationId: "conv.bench-75" }],
    ["a search for a name and a label", documents.conversations, { searchText: "person 77 topic" }],
    // Everybody's name holds the first word, and so the second is looked for in each conversation.
    ["a search that finds nothing", documents.conversations, { searchText: "person zebra" }],
    ["how many messages are unread", documents.messagingCounts, {}],
  ];
  for (const [what, query, variables] of questions) {
    for (let run = 0; run < RUNS; run++) await school.ask(DEMO.teacher, query, variables);
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      const start = performance.now();
      await school.ask(DEMO.teacher, query, variables);
      times.push(performance.now() - start);
    }
    rows.push({ what, value: median(times), unit: "ms", limit: 50 });
  }

  await school.connectAll();
  const delays: number[] = [];
  for (let run = 0; run < RUNS; run++) {
    // Every fifth conversation is the teacher's, and the person with the same number is in it. Run
    // 7 sends to conv.bench-35, where person.bench-35 listens. Run 4 sends to conv.bench-20, which
    // holds the people 20 to 39. The highest number is 145, below the point where the numbers of
    // people and conversations part.
    const receiver = `person.bench-${run * 5}`;
    const start = performance.now();
    // Listening starts before sending. The other way round, the message could arrive before
    // anybody waits for it, and the promise would never be fulfilled.
    const arrived = school.hears(receiver, `Message ${run}`);
    await school.send(`conv.bench-${run * 5}`, `Message ${run}`);
    await arrived;
    delays.push(performance.now() - start);
  }
  rows.push({
    what: `a message reaches somebody while ${PEOPLE} are connected`,
    unit: "ms",
    limit: 150,
    value: percentile(delays, 95),
  });
  // All 500 promises are made before the clock starts, and the slowest of them decides the time.
  const all = Promise.all(school.people.map((id) => school.hears(id, "To everybody")));
  const start = performance.now();
  await school.send(GROUP, "To everybody");
  await all;
  rows.push({
    what: `a message reaches all ${PEOPLE} of a group`,
    unit: "ms",
    value: performance.now() - start,
  });

  // The clients are left as they are: losing the socket takes them out of the connected ones, and
  // they come back by their own retries.
  await school.kill();
  await school.start();
  // The clock starts when the service is up again, so its own start isn't counted, but sending the
  // message is.
  const restarted = performance.now();
  await school.send(GROUP, "During the break");
  await school.allConnected();
  rows.push({
    what: `all ${PEOPLE} are back after a restart`,
    unit: "s",
    limit: 10,
    value: (performance.now() - restarted) / 1000,
  });
  // Everybody asks for what has changed since the last message they heard, as somebody does who
  // was away. A person counts as missing it only if it is neither in that answer nor came over the
  // socket.
  let missed = 0;
  for (const personId of school.people) {
    const { conversationsConnection } = await school.ask(personId, documents.existingConversations, {
      updatedSince: school.lastHeard(personId),
      isHidden: false,
    });
    const texts = conversationsConnection.edges.map(
      ({ conversation }: any) => conversation.messagesConnection.edges[0].message.content,
    );
    // Some were back already when it was sent.
    if (!texts.includes("During the break") && !school.hasHeard(personId, "During the break")) missed++;
  }
  rows.push({ what: "people who missed a message in between", value: missed, unit: "", limit: 0 });
  return rows;
}

/**
 * Writes people, conversations and messages straight into the tables and answers a token for the
 * teacher and for each of the 500 people. The derived columns, such as `message_count` and
 * `last_number`, have to be kept in step with the messages by hand here.
 */
function fillSchool(service: Service): Map<string, string> {
  const { db } = service;
  const people = Array.from({ length: PEOPLE }, (_, index) => `person.bench-${index}`);
  // Each message gets a time of its own, one apart. The last one lies at begin + 9999 * 20 + 19,
  // which is one before now.
  const begin = service.now() - MESSAGES;
  // One transaction for everything, so that more than 200,000 rows aren't committed one by one.
  db.transaction(() => {
    for (const [index, person_id] of people.entries()) {
      db.put("person", { person_id, display_name: `Person ${index}`, create_date: begin });
    }
    // Numbering goes on after the highest number already there, so no existing message is touched.
    let number = db.count("SELECT max(number) FROM message");
    for (let index = 0; index < CONVERSATIONS; index++) {
      const conversation_id = `conv.bench-${index}`;
      // Conversation 7 is written by person 49, conversation 10 by the teacher. Author and single
      // partner are never the same person: index * 7 and index agree modulo 500 only at multiples
      // of 250, and those belong to the teacher.
      const author_id = index % 5 ? people[(index * 7) % PEOPLE]! : DEMO.teacher;
      // Every tenth conversation is a group of 20, the others have one partner. Conversation 10
      // holds the people 10 to 29. The start is at most 390, so the slice never runs past the 500
      // people.
      const others = index % 10 ? [people[index % PEOPLE]!] : people.slice(index % 400, (index % 400) + 20);
      const message_count = MESSAGES / CONVERSATIONS;
      const create_date = begin + index * message_count;
      // The 20 messages below take the numbers from number + 1 up to this one.
      const last_number = number + message_count;
      db.put("conversation", {
        conversation_id,
        author_id,
        create_date,
        message_count,
        last_number,
        label: index % 10 ? null : `Topic ${index}`,
        last_updated: create_date + message_count - 1,
      });
      for (const person_id of [author_id, ...others]) {
        db.put("conversation_person", { conversation_id, person_id, is_owner: person_id === author_id });
      }
      // Most have been read.
      const last_seen_number = last_number - (index % 100 ? 0 : 3);
      db.put("conversation_read", {
        conversation_id,
        person_id: author_id,
        last_seen_number,
        seen_date: begin,
      });
      for (let turn = 0; turn < message_count; turn++) {
        number++;
        // The padding to 12 digits makes the ids sort as text in the same order as their numbers.
        db.put("message", {
          number,
          message_id: `msg.${String(number).padStart(12, "0")}`,
          conversation_id,
          author_id: turn % 2 ? others[0] : author_id,
          content: "The beans have grown again today.",
          create_date: create_date + turn,
          last_updated: create_date + turn,
        });
      }
    }
    db.put("conversation", {
      conversation_id: GROUP,
      author_id: DEMO.teacher,
      create_date: begin,
      last_updated: begin,
    });
    // Everybody is in this group, so one message to it reaches all 500. It starts without
    // messages.
    for (const person_id of [DEMO.teacher, ...people]) {
      db.put("conversation_person", {
        conversation_id: GROUP,
        person_id,
        is_owner: person_id === DEMO.teacher,
      });
    }
  });
  const sessionOf = (personId: string) => startSession(service, { personId, method: "password" });
  return new Map([DEMO.teacher, ...people].map((id) => [id, sessionOf(id)]));
}

/**
 * The content tells which message it was, and the date is where a person starts asking after a
 * break.
 */
interface Heard {
  content: string;
  createDate: string;
}

/** The service, and the pages of everybody who waits for messages. */
class School extends OwnService {
  readonly people: string[];
  /**
   * Makes each `tempId` different, also for messages with the same content.
   */
  #turn = 0;
  readonly #clients: Client[] = [];
  /**
   * Who has a working subscription right now: added when the unread count arrives, removed when
   * the socket closes.
   */
  readonly #connected = new Set<string>();
  /**
   * Only the latest message of each person; an earlier one is overwritten.
   */
  readonly #heard = new Map<string, Heard>();
  /**
   * Who waits for which message, keyed by person and content with a space between.
   */
  readonly #waiting = new Map<string, () => void>();

  constructor(
    dataFolder: string,
    private readonly tokens: Map<string, string>,
  ) {
    super(dataFolder);
    this.people = [...tokens.keys()].filter((id) => id !== DEMO.teacher);
  }

  /**
   * Answers the first field of `data`, so a document should ask for one field at the top. Errors
   * are thrown, so that a failed question isn't timed as a fast one.
   */
  async ask(personId: string, query: string, variables: object = {}): Promise<any> {
    const reply = await fetch(`${this.url}/kv2_gql`, {
      method: "POST",
      headers: {
        authorization: `Bearer ${this.tokens.get(personId)}`,
        "content-type": "application/json; charset=utf-8",
      },
      body: JSON.stringify({ query, variables }),
    });
    const { data, errors } = (await reply.json()) as { data?: object; errors?: object };
    if (errors) throw new Error(JSON.stringify(errors));
    return Object.values(data!)[0];
  }

  /**
   * The teacher is always the sender, so `conversationId` has to be a conversation that the
   * teacher is part of.
   */
  async send(conversationId: string, content: string): Promise<void> {
    const variables = { conversationId, content, tempId: `bench ${this.#turn++}` };
    const { __typename } = await this.ask(DEMO.teacher, documents.sendMessage, variables);
    if (__typename !== "SendMessagePayload") throw new Error("The message was refused.");
  }

  /** Each page listens as the real one does, and comes back as it does. */
  async connectAll(): Promise<void> {
    for (const personId of this.people) {
      const client = createClient({
        url: `${this.url.replace("http", "ws")}/ws`,
        webSocketImpl: WebSocket,
        connectionParams: { authToken: this.tokens.get(personId) },
        retryAttempts: Infinity,
        // Without this, graphql-ws would give up after some kinds of failure instead of trying
        // again while the service is away.
        shouldRetry: () => true,
        retryWait: (retries) => new Promise((done) => setTimeout(done, getReconnectionDelay(retries))),
        on: { closed: () => this.#connected.delete(personId) },
      });
      this.#clients.push(client);
      // The six subscriptions of a person share the one socket of their client, which makes 500
      // sockets and 3000 subscriptions. After a reconnection the client subscribes again by
      // itself.
      for (const query of LISTENED) {
        client.subscribe<{ newMessages?: { message: Heard }; unreadMessagingCount?: object }>(
          { query, variables: { personId } },
          {
            next: ({ data }) => {
              this.#hear(personId, data?.newMessages?.message);
              // It comes at once, and it was asked for last.
              if (data?.unreadMessagingCount) this.#connected.add(personId);
            },
            error() {},
            complete() {},
          },
        );
      }
    }
    await this.allConnected();
  }

  async allConnected(): Promise<void> {
    // Looks every 20 ms, so the time measured around it can be that much too long, which matters
    // little against a limit of 10 seconds.
    while (this.#connected.size < this.people.length) await new Promise((done) => setTimeout(done, 20));
  }

  /**
   * The message is stored before the waiting promise is fulfilled, so whoever goes on after
   * `hears` finds it in `lastHeard` too.
   */
  #hear(personId: string, message: Heard | undefined): void {
    if (!message) return;
    this.#heard.set(personId, message);
    this.#waiting.get(`${personId} ${message.content}`)?.();
  }

  /**
   * Must be called before the message is sent, because messages that have already arrived aren't
   * looked at. A second call with the same person and content replaces the first, whose promise
   * then stays open.
   */
  hears(personId: string, content: string): Promise<void> {
    return new Promise((done) => this.#waiting.set(`${personId} ${content}`, done));
  }

  /**
   * True only while this is the last message the person heard.
   */
  hasHeard(personId: string, content: string): boolean {
    return this.#heard.get(personId)?.content === content;
  }

  /**
   * Needs a person who has heard something. In `measure` the message to everybody has seen to
   * that.
   */
  lastHeard(personId: string): string {
    return this.#heard.get(personId)!.createDate;
  }
}

/**
 * The unread count has to stay at the end: its answer is taken as the sign that the subscriptions
 * before it were sent as well.
 */
const LISTENED = [
  documents.newMessages,
  documents.messageUpdates,
  documents.conversationUpdates,
  documents.removeConversation,
  documents.blockStatus,
  documents.unreadMessagingCount,
];
