/*
 * Fills the database with a small library of activities and gives some of them to a demo class.
 * makeDemoActivities first adds the whole library through addActivity, template before activity,
 * and then copies from it into the class with copyActivity, which needs the library's rows to be
 * there. Afterwards it ties posts of the demo journal to the copies as answers. Short names in the
 * two tables are what links all this: the ids of activities, copies and questions are built from
 * them.
 */
import { activityRow } from "../access/activities";
import { DAY } from "../days";
import { addDemoTemplate, demoItemId } from "../journal/demo";
import { DEMO } from "../people/demo";
import type { Service } from "../service";
import { insertActivity } from "./activities";
import { copyActivity } from "./copies";

/**
 * Taken from the parameter of addDemoTemplate, so a drawing that it doesn't know fails to compile
 * here.
 */
type Drawing = Parameters<typeof addDemoTemplate>[1]["drawing"];

/**
 * The fields by and school hold ids of people and schools, while lesson holds the short id of
 * another entry, which addActivity turns into a full one.
 */
interface DemoActivity {
  id: string;
  name: string;
  text: string;
  notes?: string;
  by: string;
  picture?: Drawing;
  /**
   * Stored as part of the template, so a question needs a picture beside it. The right answer has
   * to be spelled like one of the options.
   */
  question?: { text: string; options: string[]; right: string };
  grades: string[];
  subjects: string[];
  audience?: string;
  school?: string;
  lesson?: string;
  type?: "lesson_container" | "lesson_activity" | "lesson_instruction";
}

const YOUNG = ["K", "1", "2", "3"];
/**
 * Compared in addActivity, too: activities for this audience count as approved.
 */
const COMMUNITY = "community_prod_v2";

/**
 * The order matters, because the place in this list becomes the position, the age and the number
 * of the template. An entry put in the middle shifts all of these for those behind it; the parts
 * of a lesson appear in the order they have here.
 */
const ACTIVITIES: DemoActivity[] = [
  {
    id: "weather",
    name: "My Weather Diary",
    by: DEMO.coteacher,
    audience: COMMUNITY,
    picture: "weather",
    text: "Look out of the window. Draw today's weather and say what you would wear.",
    notes: "Works best at the same time every day.",
    question: { text: "How is the weather today?", options: ["Sunny", "Cloudy", "Rainy"], right: "Sunny" },
    grades: YOUNG,
    subjects: ["science"],
  },
  {
    id: "number-line",
    name: "Jump Along the Number Line",
    by: DEMO.twoSchools,
    audience: COMMUNITY,
    text: "Help the ladybug jump to 9. Draw her jumps and record how you counted.",
    picture: "numberLine",
    grades: ["1", "2"],
    subjects: ["math"],
  },
  {
    id: "leaf",
    name: "Find a Leaf",
    by: DEMO.coteacher,
    audience: COMMUNITY,
    picture: "yellowLeaf",
    text: "Find a leaf outside. Take a photo and label its parts.",
    grades: YOUNG,
    subjects: ["science", "art"],
  },
  {
    id: "book",
    name: "My Favourite Page",
    by: DEMO.twoSchools,
    audience: COMMUNITY,
    picture: "book",
    text: "Choose a page that you like. Read it aloud and tell us why you chose it.",
    grades: ["2", "3", "4", "5"],
    subjects: ["reading"],
  },
  {
    id: "kite",
    name: "Build a Kite",
    by: DEMO.coteacher,
    audience: COMMUNITY,
    picture: "kite",
    text: "Draw a plan for your kite. Then build it, and film how it flies!",
    grades: ["3", "4", "5"],
    subjects: ["art", "science"],
  },
  {
    id: "sea",
    name: "Who Lives in the Sea?",
    by: DEMO.twoSchools,
    audience: COMMUNITY,
    picture: "sea",
    text: "Draw an animal that lives in the sea, and write one thing that you know about it.",
    grades: ["K", "1"],
    subjects: ["science", "writing"],
  },
  {
    id: "bean-days",
    name: "How Does a Bean Grow?",
    by: DEMO.twoSchools,
    audience: COMMUNITY,
    text: "Plant a bean. Draw it on day 1, day 5 and day 12. Then tell us what changed.",
    notes: "Soak the beans overnight. Keep one jar in the dark, so that there is something to compare.",
    picture: "beanGrows",
    grades: ["K", "1", "2"],
    subjects: ["science"],
  },
  {
    id: "half-moon",
    name: "The Moon This Week",
    by: DEMO.coteacher,
    audience: COMMUNITY,
    text: "Draw the moon on Monday, Wednesday and Friday.",
    picture: "halfMoon",
    grades: ["2", "3"],
    subjects: ["science"],
  },
  {
    id: "snails",
    name: "The Snail Race",
    by: DEMO.twoSchools,
    audience: COMMUNITY,
    picture: "snails",
    text: "Which snail is the first one, which is the last? Tell the story of the race.",
    grades: ["1", "2"],
    subjects: ["math", "writing"],
  },
  {
    id: "acorns",
    name: "How Many Acorns?",
    by: DEMO.coteacher,
    audience: COMMUNITY,
    picture: "acorn",
    text: "Estimate first, then count. How close were you?",
    grades: ["K", "1", "2"],
    subjects: ["math"],
  },
  {
    id: "rules",
    name: "Our Class Rules",
    by: DEMO.coteacher,
    school: DEMO.school,
    picture: "classRules",
    text: "Which rule is the most important one for you? Draw it.",
    grades: YOUNG,
    subjects: ["sel"],
  },
  {
    id: "moon",
    name: "Watch the Moon",
    by: DEMO.teacher,
    picture: "newMoon",
    text: "Look at the moon tonight and draw what you see. Do it again in a week!",
    grades: ["2"],
    subjects: ["science"],
  },
  {
    id: "bean",
    name: "A Bean Grows",
    by: DEMO.teacher,
    picture: "beanInJar",
    text: "Draw your bean today. What has changed since last week?",
    notes: "Beans, jars and paper are in the cupboard beside the door.",
    grades: ["2"],
    subjects: ["science"],
  },
  {
    id: "garden",
    name: "A Garden in Our Room",
    by: DEMO.staff,
    audience: "kivora_content",
    picture: "beanGrows",
    text: "Three activities for the first weeks of spring.",
    grades: YOUNG,
    subjects: ["science"],
    type: "lesson_container",
  },
  {
    id: "garden-1",
    name: "What Does a Seed Need?",
    by: DEMO.staff,
    lesson: "garden",
    picture: "beanInJar",
    text: "Look at the picture together before you plant.",
    grades: YOUNG,
    subjects: ["science"],
    type: "lesson_instruction",
  },
  {
    id: "garden-2",
    name: "Plant Your Seed",
    by: DEMO.staff,
    lesson: "garden",
    picture: "acorn",
    text: "Plant a seed and take a photo of your pot.",
    grades: YOUNG,
    subjects: ["science"],
    type: "lesson_activity",
  },
  {
    id: "garden-3",
    name: "The First Leaves",
    by: DEMO.staff,
    lesson: "garden",
    picture: "redLeaf",
    text: "Draw what you see above the soil.",
    grades: YOUNG,
    subjects: ["science", "art"],
    type: "lesson_activity",
  },
];

/**
 * The id is the short one of an entry in ACTIVITIES; another would find no row to copy.
 */
interface DemoAssignment {
  id: string;
  /** From now. */
  days: number;
  /**
   * Published where nothing is said.
   */
  state?: string;
  /**
   * Left out, the activity is for the whole class.
   */
  students?: string[];
  /** The posts of the journal that answer it. */
  answers?: number[];
  /** By each of these, where there is a question. */
  chosen?: string[];
}

/** What Room 12 has got. */
const ASSIGNED: DemoAssignment[] = [
  { id: "bean", days: -12, answers: [1] },
  { id: "moon", days: -3, answers: [2] },
  { id: "weather", days: -0.01, answers: [9, 10], chosen: ["Sunny", "Rainy"] },
  { id: "leaf", days: -2, students: ["person.noor", "person.felix", "person.hana"], answers: [8] },
  { id: "number-line", days: 2, state: "scheduled" },
  { id: "kite", days: -0.5, state: "draft" },
  { id: "sea", days: -60, state: "archived" },
];

/** Ids are fixed, so that tests can name them. */
export function demoActivityId(name: string): string {
  // For the activity in the library. The copy in the class has an id of its own from
  // demoClassActivityId, so "bean" stands for both prompt.demo-bean and prompt.room-12-bean.
  return `prompt.demo-${name}`;
}

export function demoClassActivityId(name: string): string {
  return `prompt.room-12-${name}`;
}

/**
 * The template and the answers both take their id from here. If they differed, an answer would
 * belong to no question.
 */
const questionIdOf = (activity: string) => `question.${activity}`;

/** A library to look around in, and what Room 12 has been given of it. */
export function makeDemoActivities(service: Service): void {
  // The posts that answer are changed here, not made, so the demo journal has to be there before
  // this runs.
  const { db, now } = service;
  for (const [index, activity] of ACTIVITIES.entries()) addActivity(service, activity, index);
  for (const { id, days, state = "published", students = [], answers = [], chosen = [] } of ASSIGNED) {
    // The teacher becomes the author of each copy, whoever wrote the original. These values come
    // last in copyActivity and so win over copied ones. Days may be fractions, hence the rounding:
    // -0.5 is half a day ago. The activity with 2 days is scheduled, and the clock publishes it
    // when that time has come.
    const promptId = copyActivity(service, activityRow(service, demoActivityId(id))!, DEMO.teacher, {
      prompt_id: demoClassActivityId(id),
      class_id: DEMO.room12,
      state,
      publish_date: Math.round(now() + days * DAY),
      is_for_everyone: Number(!students.length),
    });
    // Goes with is_for_everyone above: three students named means 0 there and three rows here,
    // none named means 1 and no rows.
    for (const person_id of students) db.put("activity_assignee", { prompt_id: promptId, person_id });
    // Answers and choices are matched by their place: for the weather, post 9 chose "Sunny" and
    // post 10 "Rainy", so there is a right and a wrong answer to look at.
    for (const [index, place] of answers.entries()) {
      const item_id = demoItemId(place);
      db.change("item", { item_id, in_response_to_prompt_id: promptId });
      // Activities without a question have no choices; their posts are linked to the activity and
      // get no responses.
      if (!chosen[index]) continue;
      const questionId = questionIdOf(id);
      // Keyed by the question's id, which is repeated inside. For post 9 that is question.weather
      // with the response ["Sunny"], a list although one option is chosen, like correctResponse in
      // the template.
      const responses = { [questionId]: { questionId, response: [chosen[index]] } };
      db.change("item", { item_id, question_responses: JSON.stringify(responses) });
    }
  }
}

function addActivity(service: Service, activity: DemoActivity, index: number): void {
  const { db, now } = service;
  const { id, by, picture, question, lesson, audience, school } = activity;
  const prompt_id = demoActivityId(id);
  // Starting at 1000 keeps templates apart from the low numbers that the answers use: the third
  // activity, at index 2, gets 1002.
  const item_id = demoItemId(1000 + index);
  // Made before the activity, which names it as its template. Without a picture no item is made,
  // and template_item_id is null.
  if (picture) {
    addDemoTemplate(
      service,
      { drawing: picture },
      {
        item_id,
        author_id: by,
        question: question && {
          questionId: questionIdOf(id),
          questionText: question.text,
          questionType: "select",
          presentationMode: "canvas_widget",
          responseOptions: question.options,
          correctResponse: [question.right],
          responseProperties: { allowMultipleResponses: false, showCorrectResponse: true },
        },
      },
    );
  }
  // Each entry is made slightly older than the one before it, so that sorting by date has no ties
  // and shows the list in its own order, newest first. Position is the index in the whole list,
  // not within a lesson: the parts of the garden lesson get 14, 15 and 16, which is enough to sort
  // them.
  insertActivity(service, {
    prompt_id,
    author_id: by,
    name: activity.name,
    text: activity.text,
    teacher_notes: activity.notes ?? "",
    template_item_id: picture ? item_id : null,
    grade_levels: JSON.stringify(activity.grades),
    subjects: JSON.stringify(activity.subjects),
    lesson_type: activity.type ?? null,
    container_id: lesson ? demoActivityId(lesson) : null,
    position: index,
    create_date: now() - index,
    submission_status: audience === COMMUNITY ? "approved" : "not_submitted",
  });
  // Entries with neither audience nor school get no row here, such as the teacher's own activities
  // and the parts of the lesson, whose container alone carries the audience.
  if (audience) db.put("activity_audience", { prompt_id, audience });
  if (school) db.put("activity_school", { prompt_id, scope_id: school });
}
