import { ItemType } from "../../src/core/records/enums";
import type { ItemRow } from "../access/posts";
import { setFeatureFlag } from "../core/feature_flags";
import { DAY } from "../days";
import { copyItem } from "../journal/copy_item";
import { DEMO } from "../people/demo";
import type { Service } from "../service";
import { keepVersion, storeMessage } from "./messages";
import type { ClassRole } from "./places";
import type { MessageRow } from "./rows";

export const DEMO_CONVERSATIONS = {
  /** The teacher and Felix's family. */
  direct: "conv.bean-plants",
  /** To the families and students of Room 12. */
  announcement: "conv.room-12-news",
  /** The two teachers of Room 12, with many messages. */
  teachers: "conv.room-12-teachers",
  /** 150 people. */
  large: "conv.spring-fair",
  archived: "conv.museum-trip",
  hidden: "conv.lost-and-found",
  /** With six scheduled messages. */
  scheduled: "conv.reading-club",
};

const LARGE_GROUP = 150;

const [PRIYA, JONAS, ROSA, KWAME] = [DEMO.teacher, DEMO.coteacher, DEMO.family, DEMO.family2];

const FIRST_NAMES = ["Ada", "Bruno", "Chidi", "Daria", "Emil", "Fatima", "Goran", "Hye-jin", "Ivo", "Jamila"];
const LAST_NAMES = [
  ...["Abbott", "Bianchi", "Castillo", "Dvořák", "Eriksen", "Farouk", "Galindo", "Haddad"],
  ...["Ivanova", "Jansen", "Kowalski", "Lefèvre", "Moreau", "Nakamura", "Ortega"],
];

/** Small groups that make a list of the usual length. */
const GROUPS: [label: string, people: string[], ...messages: string[]][] = [
  [
    "Garden team",
    ["person.felix", "person.amara", "person.beatriz"],
    "Who waters the beans on Monday?",
    "Me!",
  ],
  ["Weather team", ["person.dylan", "person.hana"], "Please bring the rain gauge inside.", "Done"],
  ["Recycling", [JONAS, "person.isaac"], "The paper bin is full again."],
  ["Sports day", [JONAS, ROSA, KWAME], "We still need two people for the water stand.", "I can help."],
  ["Science fair", [JONAS, "person.noor", "person.hana"], "Your volcano is on the programme!"],
  ["Reading buddies", [DEMO.twoSchools, DEMO.student], "Chapter 4 for Thursday, please."],
  ["Report cards", [DEMO.schoolAdmin, JONAS], "All reports are in.", "Thank you, both!"],
  ["Bake sale", [ROSA, KWAME], "Who brings plates?", "I have forty."],
  ["Lunch helpers", ["person.chloe", "person.felix"], "You are our helpers this week."],
  [
    "Map of the town",
    ["person.amara", "person.dylan", "person.noor"],
    "The harbour is still missing.",
    "I draw it.",
  ],
  ["Library books", [DEMO.student, "person.isaac"], "Three books are overdue."],
  ["Choir", [KWAME, "person.amara"], "Amara sings the first verse."],
  ["Staff breakfast", [JONAS, DEMO.twoSchools, DEMO.schoolAdmin], "Friday at 7:30 in the kitchen."],
  ["Bus to the museum", [ROSA, JONAS], "The bus leaves at 8:15."],
  ["Class photo", [ROSA, KWAME, JONAS], "Wednesday it is. No rain, please!"],
  ["Music room", [JONAS], "Both drums are back."],
  ["Street fair", [KWAME, ROSA], "Our stand is number 12."],
  ["Frog pond", ["person.felix", "person.noor"], "Count the frogs, please.", "Nine!"],
  ["Winter coats", [ROSA, DEMO.schoolAdmin], "Two coats are left in the hall."],
  ["Puppet theatre", ["person.beatriz", "person.hana", "person.isaac"], "The dragon needs a second eye."],
];

/** What the two teachers of Room 12 write to each other in a month. */
const TEACHERS_TALK = [
  "Morning! Can you take the first group today?",
  "Sure. Are the worksheets in the tray?",
  "Second tray from the top.",
  "Found them.",
  "Isaac asked whether snails can hear.",
  "And?",
  "We have a new project now.",
];

/** A school year's messages of the demo teacher, from old to new. */
export function makeDemoConversations(service: Service): void {
  new Demo(service).make();
}

class Demo {
  readonly #start: number;
  #date: number;

  constructor(private readonly service: Service) {
    this.#start = service.now();
    this.#date = this.#start - 40 * DAY;
  }

  make(): void {
    for (const [index, [label, people, ...messages]] of GROUPS.entries()) {
      this.#moveTo(38 - index);
      const id = `conv.group-${index + 1}`;
      this.#begin(id, PRIYA, people, { label });
      for (const [place, content] of messages.entries()) this.#say(id, place ? people[0]! : PRIYA, content);
      this.#readBy(id, PRIYA);
    }
    const contacts = [
      ...["felix", "amara", "beatriz", "chloe", "dylan", "hana", "isaac", "noor"].map(
        (name) => `person.${name}`,
      ),
      ...[DEMO.student, DEMO.twoSchools, DEMO.schoolAdmin, KWAME],
    ];
    for (const [index, personId] of contacts.entries()) {
      this.#moveTo(21 - index);
      const id = `conv.with-${personId.replace("person.", "")}`;
      this.#begin(id, PRIYA, [personId]);
      this.#say(id, PRIYA, "Thank you for your help today!");
      this.#readBy(id, PRIYA);
    }
    this.#museumTrip();
    this.#lostAndFound();
    this.#springFair();
    this.#teachers();
    this.#readingClub();
    this.#spanish();
    this.#blocked();
    const news = this.#roomNews();
    this.#beanPlants(news);
    // They learn how to answer instead of being welcomed.
    for (const personId of [DEMO.family2, DEMO.twoSchools]) {
      setFeatureFlag(this.service, "messaging-reply-education", true, { scope_id: personId });
    }
  }

  #moveTo(daysAgo: number): void {
    this.#date = Math.max(this.#date, this.#start - daysAgo * DAY);
  }

  #begin(
    conversation_id: string,
    author_id: string,
    people: string[],
    { label, isClosed = false }: { label?: string; isClosed?: boolean } = {},
  ): void {
    const { db } = this.service;
    const create_date = this.#date;
    db.put("conversation", { conversation_id, author_id, label, is_closed_to_group: isClosed, create_date });
    for (const person_id of [author_id, ...people]) {
      db.put("conversation_person", { conversation_id, person_id, is_owner: person_id === author_id });
    }
  }

  #addClass(conversation_id: string, class_id: string, ...roles: ClassRole[]): void {
    this.service.db.put("conversation_class", { conversation_id, class_id, roles: JSON.stringify(roles) });
  }

  #say(
    conversationId: string,
    authorId: string,
    content: string,
    more: { itemId?: string; linkedMessageId?: string } = {},
  ) {
    this.#date += 120;
    const date = this.#date;
    return storeMessage({ ...this.service, now: () => date }, { conversationId, authorId, content, ...more })
      .row;
  }

  #readBy(conversation_id: string, person_id: string): void {
    this.service.db.run(
      `INSERT INTO conversation_read (conversation_id, person_id, last_seen_number, seen_date)
       SELECT conversation_id, @person_id, last_number, @date FROM conversation WHERE conversation_id = @conversation_id
       ON CONFLICT DO UPDATE SET last_seen_number = excluded.last_seen_number`,
      { conversation_id, person_id, date: this.#date },
    );
  }

  #museumTrip(): void {
    const id = DEMO_CONVERSATIONS.archived;
    this.#moveTo(9);
    this.#begin(id, PRIYA, [ROSA, KWAME], { label: "Museum trip" });
    this.#say(id, PRIYA, "Everybody is back, and nobody lost a hat.");
    this.#readBy(id, PRIYA);
    this.service.db.change("conversation", { conversation_id: id, replies_enabled: false });
  }

  #lostAndFound(): void {
    const id = DEMO_CONVERSATIONS.hidden;
    this.#moveTo(8);
    this.#begin(id, DEMO.schoolAdmin, [PRIYA, JONAS], { label: "Lost and found" });
    this.#say(id, DEMO.schoolAdmin, "Eleven single gloves. Please ask your classes.");
    this.#readBy(id, PRIYA);
    this.service.db.put("conversation_hidden", { conversation_id: id, person_id: PRIYA });
  }

  #springFair(): void {
    const { db } = this.service;
    const id = DEMO_CONVERSATIONS.large;
    this.#moveTo(7);
    const helpers = Array.from({ length: LARGE_GROUP - 1 }, (_, index) => {
      const person_id = `person.helper-${index + 1}`;
      const first_name = FIRST_NAMES[index % FIRST_NAMES.length]!;
      const last_name = LAST_NAMES[Math.floor(index / FIRST_NAMES.length)]!;
      const display_name = `${first_name} ${last_name}`;
      db.put("person", { person_id, first_name, last_name, display_name, create_date: this.#date });
      return person_id;
    });
    this.#begin(id, PRIYA, helpers, { label: "Spring fair helpers" });
    this.#say(id, PRIYA, "Welcome, all of you! The plan is on the board by the gym.");
    for (const helper of helpers.slice(0, 12)) this.#say(id, helper, "I'm in!");
    this.#readBy(id, PRIYA);
  }

  #teachers(): void {
    const id = DEMO_CONVERSATIONS.teachers;
    this.#moveTo(6);
    this.#begin(id, JONAS, [PRIYA]);
    for (let round = 0; round < 8; round++) {
      for (const [index, content] of TEACHERS_TALK.entries())
        this.#say(id, index % 2 ? JONAS : PRIYA, content);
    }
    this.#edit(this.#say(id, PRIYA, "The meeting is at 3."), "The meeting is at 4.");
    this.#remove(this.#say(id, JONAS, "Wrong conversation, sorry."));
    this.#say(id, JONAS, "See you there.");
    this.#readBy(id, PRIYA);
  }

  #readingClub(): void {
    const { db } = this.service;
    const conversation_id = DEMO_CONVERSATIONS.scheduled;
    this.#moveTo(4);
    this.#begin(conversation_id, PRIYA, [DEMO.twoSchools], { label: "Reading Club", isClosed: true });
    this.#addClass(conversation_id, DEMO.readingClub, "STUDENT", "FAMILY");
    this.#say(conversation_id, PRIYA, "Six weeks, six books. A new one each Monday!");
    for (let week = 1; week <= 6; week++) {
      db.put("scheduled_message", {
        scheduled_message_id: `smsg.week-${week}`,
        conversation_id,
        author_id: PRIYA,
        content: `Book ${week} is on the shelf.`,
        scheduled_time: this.#start + week * 7 * DAY,
      });
    }
  }

  #spanish(): void {
    const id = "conv.with-beatriz-and-mateo";
    this.#moveTo(3);
    this.#begin(id, PRIYA, ["person.beatriz", DEMO.student]);
    this.#say(id, PRIYA, "How was the weekend with your grandmother?");
    this.#say(
      id,
      DEMO.student,
      "Muy bien, pero la abuela no está en casa y el perro come los zapatos que hay en el jardín.",
    );
  }

  #blocked(): void {
    const { db } = this.service;
    const id = "conv.playground";
    this.#moveTo(2);
    this.#begin(id, DEMO.schoolAdmin, [PRIYA, "person.helper-1", JONAS], { label: "Playground" });
    this.#say(id, DEMO.schoolAdmin, "The new swings come in May.");
    this.#say(id, "person.helper-1", "Look at this: https://rude.test/joke");
    db.put("blocked_person", {
      person_id: PRIYA,
      blocked_person_id: "person.helper-1",
      block_date: this.#date,
    });
  }

  #roomNews(): MessageRow {
    const id = DEMO_CONVERSATIONS.announcement;
    this.#moveTo(1.5);
    this.#begin(id, PRIYA, [], { label: "News from Room 12", isClosed: true });
    this.#addClass(id, DEMO.room12, "FAMILY", "STUDENT");
    this.#say(id, PRIYA, "This is how the moon grew.", {
      itemId: this.#post("num_pages = 3", ItemType.COLLECTION),
    });
    this.#say(id, PRIYA, "And an old friend:", { itemId: this.#post("TRUE", ItemType.DRAWING) });
    return this.#say(id, PRIYA, "On Friday everybody takes a bean plant home. Please bring a small pot.");
  }

  #beanPlants(news: MessageRow): void {
    const id = DEMO_CONVERSATIONS.direct;
    this.#moveTo(1);
    this.#begin(id, PRIYA, [ROSA]);
    this.#say(id, PRIYA, "Felix’s bean has its first leaves. He measures it every morning!");
    this.#say(id, ROSA, "He talks about nothing else at dinner. Thank you! Is a yoghurt cup big enough?", {
      linkedMessageId: news.message_id,
    });
  }

  /** A copy of the newest such post of Room 12, made for a message. */
  #post(condition: string, kind: string): string {
    const { db } = this.service;
    const item = db.get<ItemRow>(
      `SELECT * FROM item WHERE class_id = @classId AND primary_item_type = @kind AND is_listed AND ${condition}
       ORDER BY create_date DESC LIMIT 1`,
      { classId: DEMO.room12, kind },
    )!;
    const itemId = `item.message-${kind}`;
    copyItem(db, item, itemId, {
      class_id: null,
      author_id: PRIYA,
      create_date: item.create_date,
      approval_status: item.approval_status,
      is_listed: 0,
      attachment_target_type: "message",
    });
    return itemId;
  }

  #edit(row: MessageRow, content: string): void {
    const { db } = this.service;
    keepVersion(db, row);
    db.run("UPDATE message SET content = @content, last_updated = last_updated + 60 WHERE number = @number", {
      content,
      number: row.number,
    });
  }

  #remove(row: MessageRow): void {
    const { db } = this.service;
    keepVersion(db, row);
    db.run("UPDATE message SET content = '', is_removed = 1, removed_by = author_id WHERE number = @number", {
      number: row.number,
    });
  }
}
