/*
 * Holds the sample skills and posts as plain data, with the types that describe them.
 * makeDemoJournal stores both lists in order, and the place of a post in POSTS becomes its item
 * id, so a post put in the middle changes the ids of those after it. Apart from `by`, `days` and
 * `pages`, the fields of a post may be left out, and addPost fills in what they mean then. Tests
 * count posts, folders and skills, so a change here can change what they expect.
 */
import { DEMO } from "../../people/demo";
import type { DrawingName } from "./drawings";

/**
 * The name of a drawing chooses both the function that draws it and the `.jpg` that shows it, so a
 * new drawing needs the two of them.
 */
export interface DemoPage {
  drawing: DrawingName;
  /**
   * Left out, the first page takes the `text` of its post and later pages have none.
   */
  caption?: string;
  hasVoice?: boolean;
  /**
   * Works for posts of the editor alone. An older post gets its film from its kind, "video", and
   * ignores this.
   */
  hasVideo?: boolean;
}

/**
 * A `kind` changes how the rest is stored: pages become flat pictures without hotspots, and text,
 * sound, film and attachment go on the item itself.
 */
export interface DemoPost {
  /**
   * Room 12 when left out.
   */
  classId?: string;
  /** An `ItemType`; without one it was made in the editor. */
  kind?: string;
  /** First names; nobody stands for the whole class. */
  by: string[];
  /** How long ago, in days. */
  days: number;
  /**
   * May be empty, as for the text post, which then gets no page rows and no summary.
   */
  pages: DemoPage[];
  /** Of an older post, which has no captions for its pages. */
  text?: string;
  /**
   * Gives each page the tune as its voice, and an older post another copy on the item.
   */
  hasVoice?: boolean;
  /**
   * One at a time. Draft and waiting choose the approval status, while private and pinned set a
   * flag on a post that is approved.
   */
  state?: "draft" | "waiting" | "private" | "pinned";
  isOnBlog?: boolean;
  folders?: string[];
  /** Skills by their code, with a score. */
  skills?: Record<string, number>;
  /**
   * Whole ids, unlike the names in `by`, which get `person.` put in front. Likes are dated in this
   * order, one second apart.
   */
  likes?: string[];
  seenBy?: string[];
  /**
   * With true as its third value a comment is stored as not yet approved.
   */
  comments?: [personId: string, text: string, isWaiting?: boolean][];
  /**
   * Stored in the teacher's name, whoever made the post.
   */
  note?: string;
}

/**
 * Ids of folders, as `folders` needs them. Only the links from posts to folders are written from
 * here.
 */
const [MATHS, GARDEN, SCIENCE] = ["tag.1", "tag.2", "tag.3"];

/**
 * The last value decides the owner: true gives the skill to the school, and without it the skill
 * is the teacher's. Posts name a skill by its code, so "WB.1" here is `skill.WB.1` in the tables.
 */
export const SKILLS: [code: string, name: string, subject: string, grade: string, isSchools?: boolean][] = [
  ["2.SCI.1", "Observes living things", "Science", "2"],
  ["2.SCI.2", "Explains what a plant needs", "Science", "2"],
  ["2.MA.4", "Counts in equal steps", "Maths", "2"],
  ["WB.1", "Works well with others", "School", "All", true],
];

/**
 * Tests name the bean post as place 1 and the moon post as place 2, so these two have to stay in
 * front. Totals are counted as well: in Room 12, Science holds the bean, the moon and the album,
 * and Maths holds the number line and the counted beans. Its three waiting posts and one draft
 * make four that are unapproved, and the text post is the one without a picture.
 */
export const POSTS: DemoPost[] = [
  {
    by: ["felix", "amara"],
    days: 0.1,
    isOnBlog: true,
    pages: [
      {
        drawing: "beanGrows",
        caption:
          "First we put the bean in a jar with wet paper so we could see inside. On day 5 the root came out and it went down, even when we turned the jar around! On day 12 it was taller than my ruler and it had a red flower. My grandma says that when the pods are dry we can save the beans and plant them again next year. I also drew the ladybug that lives on our window, because she came to look at the bean every single day.",
      },
    ],
    folders: [SCIENCE, GARDEN],
    skills: { "2.SCI.1": 4, "2.SCI.2": 3 },
    likes: [DEMO.teacher, "person.hana", DEMO.family],
    seenBy: [DEMO.family, DEMO.family2],
    comments: [
      [DEMO.family, "We planted ours on the balcony too. Thank you for explaining the roots, Felix!"],
    ],
    note: "Ask Felix to show the class how he turned the jar.",
  },
  {
    by: ["beatriz"],
    days: 0.9,
    isOnBlog: true,
    pages: [
      { drawing: "newMoon", caption: "Na segunda-feira a lua era muito fina, como uma unha." },
      { drawing: "halfMoon", caption: "Na sexta-feira já era metade." },
      { drawing: "fullMoon", caption: "E na quarta-feira a lua está cheia! Fiquei acordada para a ver." },
    ],
    folders: [SCIENCE],
    likes: [DEMO.teacher, "person.noor"],
    comments: [
      [DEMO.coteacher, "What a patient moon watcher you are."],
      ["person.hana", "I saw it too!", true],
    ],
  },
  {
    by: ["chloe"],
    days: 1.2,
    isOnBlog: true,
    pages: [{ drawing: "sea", caption: "My fish have a song. Listen!", hasVoice: true }],
    likes: ["person.dylan"],
  },
  {
    by: ["dylan"],
    days: 2.1,
    pages: [{ drawing: "kite", caption: "Watch how I draw my kite.", hasVideo: true }],
    likes: [DEMO.teacher, "person.felix", "person.isaac"],
  },
  {
    by: [],
    days: 20,
    state: "pinned",
    pages: [{ drawing: "classRules", caption: "Our first rule, drawn by all of us." }],
  },
  {
    by: ["amara"],
    days: 3.2,
    pages: [{ drawing: "numberLine", caption: "The ladybug takes three jumps of three." }],
    folders: [MATHS],
    skills: { "2.MA.4": 4 },
    seenBy: [DEMO.family2],
    comments: [[DEMO.teacher, "And where would she be after four jumps?"]],
  },
  {
    by: ["felix"],
    days: 0.2,
    state: "waiting",
    isOnBlog: true,
    pages: [{ drawing: "snails", caption: "The snail race." }],
  },
  {
    by: ["noor"],
    days: 0.3,
    state: "waiting",
    pages: [{ drawing: "redLeaf", caption: "It was still warm." }],
  },
  { by: ["isaac"], days: 0.5, state: "waiting", pages: [{ drawing: "kite" }, { drawing: "weather" }] },
  {
    by: ["hana"],
    days: 0.4,
    state: "draft",
    pages: [{ drawing: "weather", caption: "Thursday and Friday…" }],
  },
  {
    by: ["isaac"],
    days: 4,
    state: "private",
    pages: [{ drawing: "book", caption: "Read a whole page alone today." }],
    skills: { "WB.1": 3 },
  },

  // From before the editor had pages.
  {
    kind: "album",
    by: ["hana", "noor", "isaac"],
    days: 30,
    isOnBlog: true,
    text: "What we found under the big tree.",
    pages: [{ drawing: "redLeaf" }, { drawing: "yellowLeaf" }, { drawing: "acorn" }],
    folders: [SCIENCE],
  },
  {
    kind: "image",
    by: ["felix"],
    days: 33,
    hasVoice: true,
    isOnBlog: true,
    text: "The first green leaves!",
    pages: [{ drawing: "beanInJar" }],
    folders: [GARDEN],
    seenBy: [DEMO.family],
  },
  {
    kind: "drawing",
    isOnBlog: true,
    by: ["amara"],
    days: 36,
    text: "Three fish and no shark.",
    pages: [{ drawing: "sea" }],
  },
  {
    kind: "text",
    by: ["chloe"],
    days: 40,
    pages: [],
    isOnBlog: true,
    text: "Today we counted the beans in the jar. I said 50 and Dylan said 100. There were 73!",
    folders: [MATHS],
  },
  {
    kind: "video",
    isOnBlog: true,
    by: ["dylan"],
    days: 44,
    text: "My kite",
    pages: [{ drawing: "kite", hasVideo: true }],
  },
  {
    kind: "link",
    isOnBlog: true,
    by: [],
    days: 48,
    text: "For rainy afternoons",
    pages: [{ drawing: "book" }],
  },
  {
    kind: "pdf",
    by: [],
    days: 52,
    text: "The diary for your bean. Please print it at home.",
    isOnBlog: true,
    pages: [{ drawing: "beanInJar" }],
    folders: [GARDEN],
  },

  // Other classes
  { classId: DEMO.room3, by: ["obi"], days: 1.5, pages: [{ drawing: "snails", caption: "Go, snail, go!" }] },
  { classId: DEMO.room3, by: ["lotte", "yusuf"], days: 2.5, pages: [{ drawing: "yellowLeaf" }] },
  {
    classId: DEMO.readingClub,
    by: ["mateo"],
    days: 2.2,
    isOnBlog: true,
    pages: [{ drawing: "book", caption: "In my book a plant can talk. I wish mine could." }],
  },
  {
    classId: DEMO.archived,
    by: ["mateo"],
    days: 400,
    pages: [{ drawing: "kite", caption: "The day we flew our kites." }],
  },
];
