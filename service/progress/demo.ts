/*
 * Fills a demo class with students, skills, folders, activities and answers, so that its progress
 * can be shown. Activities are spread over the days around now, and statusOf decides for each pair
 * of activity and student how far the answer is. The remainders of index and place vary the
 * sources, skills, folders and scores without chance, so the pattern is the same on each run. The
 * demo activities named in SOURCES must exist beforehand, since they are copied.
 */
import { APPROVAL_STATUS } from "../../src/core/records/enums";
import { activityRow } from "../access/activities";
import { insertActivity } from "../activities/activities";
import { copyActivity } from "../activities/copies";
import { demoActivityId } from "../activities/demo";
import { DAY } from "../days";
import { demoItemId } from "../journal/demo";
import { addDemoAnswer } from "../journal/demo/answers";
import { DEMO } from "../people/demo";
import type { Service } from "../service";

/** Behind the posts of other demo data. */
const FIRST_ITEM = 10_000;
/**
 * Spread into each row that belongs to the class.
 */
const CLASS = { class_id: DEMO.harbour };

/**
 * The pattern also takes the line breaks after commas, so names don't begin with white space. A
 * student's place in this list goes into the person_id and the item IDs.
 */
const STUDENTS =
  `Ada Winter, Adil Rahman, Ben Osei, Bianca Ferri, Caleb Stone, Dalia Haddad, Emre Aydin, Esme Clarke, Finn Larsen,
  Grace Mwangi, Hugo Blanc, Ida Holm, Imani Brooks, Jin Park, Kaia Lund, Leo Santos, Lin Zhao, Maya Cohen, Nils Berg,
  Olive Hart, Pavel Novak, Rania Aziz, Sam Whitlock, Tessa de Boer, Umar Siddiqui, Zoe Laurent`.split(/,\s+/);

/** The first ones are still to come, the last ones are over. */
const ACTIVITIES =
  `The tide table; Fractions on a ruler; A letter to the harbour master; What sinks, what swims?; Our week in numbers;
  Map of my way to school; Interview a sailor; Ten percent of everything; Sounds of the market; A poem without an E;
  Gulls and terns; How far is the lighthouse?; Comma or no comma?; Build a bridge from paper; The year 1900 here;
  Symmetry at the fish market; Weather log; Explain a knot; My favourite page; Area of the playground; Salt and ice;
  A recipe for six; News of the class; Prime or not?; Shadow clock; Words from the sea; Design a flag; Half the harbour;
  What the ferry carries; Question of the week; Angles in the rigging; Story in five pictures; Water cycle; Round it up;
  A thank-you note; Moon and tide; Bar chart of boats; The best argument; Layers of sand; Dictation; Rules for a game;
  My goal for this month`.split(/;\s+/);

/**
 * Six names, but chosen by index % 8: of every eight activities the last two find none and are
 * made from scratch.
 */
const SOURCES = ["number-line", "sea", "snails", "kite", "acorns", "half-moon"];

/**
 * Four skills, chosen by index % 5, so every fifth activity has none. The last one has only a
 * code, which shows how the app copes with blank names.
 */
const SKILLS: [code: string, name: string, subject: string, category: string][] = [
  ["5.MA.1", "Works with fractions", "Maths", "Numbers"],
  ["5.MA.2", "Reads and draws charts", "Maths", "Data"],
  ["5.WR.1", "Writes for a reader", "Writing", ""],
  ["5.SP", "", "", ""],
];

/** A class that works hard: a month of activities, and answers of every kind. */
export function makeDemoProgress(service: Service): void {
  const { db, now } = service;
  const students = STUDENTS.map((display_name, index) => {
    const person_id = `person.harbour-${index + 1}`;
    // Only the first word is the first name: "Tessa de Boer" becomes "Tessa" and "de Boer".
    const [first_name, ...rest] = display_name.split(" ");
    const create_date = now() - 90 * DAY;
    db.put("person", { person_id, display_name, first_name, last_name: rest.join(" "), create_date });
    db.put("class_member", { ...CLASS, person_id, role: "student", join_date: create_date });
    return person_id;
  });
  const skills = SKILLS.map(([code, name, subject, category]) => {
    const skill_id = `skill.${code}`;
    db.put("skill", {
      skill_id,
      person_id: DEMO.twoSchools,
      code,
      name,
      subject,
      category,
      create_date: now(),
    });
    return skill_id;
  });
  const folders = ["Harbour project", "Homework"].map((tag_name, index) => {
    const tag_id = `tag.harbour-${index + 1}`;
    // Adding the index keeps the create dates of the two folders apart.
    db.put("class_tag", { ...CLASS, tag_id, tag_name, tag_color: "#396FBF", create_date: now() + index });
    return tag_id;
  });
  for (const [index, name] of ACTIVITIES.entries()) {
    // Activities lie 0.72 days apart. Index 0 falls 1.8 days ahead, index 2 still 0.36 ahead,
    // index 3 is 0.36 days old and index 41 almost 28. So the first three are scheduled, and those
    // from 35 on are archived.
    const publish_date = Math.round(now() - (index - 2.5) * 0.72 * DAY);
    const isToCome = publish_date > now();
    const state = isToCome ? "scheduled" : index > 34 ? "archived" : "published";
    const fields = { ...CLASS, name, state, publish_date, author_id: DEMO.twoSchools };
    const source = SOURCES[index % 8];
    const prompt_id = source
      ? copyActivity(service, activityRow(service, demoActivityId(source))!, DEMO.twoSchools, fields)
      : insertActivity(service, fields);
    const skill_id = skills[index % 5];
    if (skill_id) db.put("activity_skill", { prompt_id, skill_id });
    if (index % 3 === 0) db.put("activity_tag", { prompt_id, tag_id: folders[index % 2]! });
    // An activity still to come keeps its skill and folder but gets no answers.
    if (isToCome) continue;
    for (const [place, person_id] of students.entries()) {
      const approval_status = statusOf(index, place);
      if (approval_status === null) continue;
      // Each activity has 100 numbers to itself: index 3 and place 25 give 10325. With more than
      // 100 students the numbers of neighbouring activities would collide.
      const item_id = demoItemId(FIRST_ITEM + index * 100 + place);
      // Answers follow one another by place, but none is dated later than now, which matters for
      // the newest activities.
      const create_date = Math.min(publish_date + (place + 1) * 1800, now());
      addDemoAnswer(service, {
        ...CLASS,
        item_id,
        prompt_id,
        person_id,
        approval_status,
        create_date,
        text: `${name}: this is what I found out.`,
        folders: index % 3 === 0 ? [folders[index % 2]!] : [],
        skills: skill_id ? [skill_id] : [],
        score: 1 + ((index + place) % 4),
      });
    }
  }
}

/** Some hand everything in, some need help. Few are still at work on what was long ago. */
function statusOf(activity: number, student: number): APPROVAL_STATUS {
  // Gives 0 to 16. The product of both numbers shifts the pattern from one activity to the next,
  // so that a student doesn't merely repeat it.
  const luck = (activity * 7 + student * 13 + activity * student) % 17;
  // Every sixth student, from place 5 on, misses any luck below 11, the others only 0 and 1. This
  // test comes first, so those students never reach the one for review.
  if (luck < (student % 6 === 5 ? 11 : 2)) return APPROVAL_STATUS.NOT_STARTED;
  // Only the nine newest activities have answers waiting. Activity 3 and student 2 give 53 % 17 =
  // 2, which is to be reviewed; student 5 gives 101 % 17 = 16, a draft.
  if (activity < 9 && luck < 7) return APPROVAL_STATUS.TO_BE_REVIEWED;
  return luck === 16 ? APPROVAL_STATUS.DRAFT : APPROVAL_STATUS.APPROVED;
}
