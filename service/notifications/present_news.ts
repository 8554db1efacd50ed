/*
 * Turns rows of news into what the page shows: sections by day, and for each row a sentence in
 * HTML, a photo, a time and a link. presentNews groups the rows and hands each to presentRow,
 * which takes the sentence from describe and the link from placeOf, both chosen by the row's kind.
 * The reader's role changes the wording and, through peopleOf, which children are named. Names and
 * quoted comments are escaped on their way into the sentence, so a new sentence has to take names
 * through bold as well.
 */
import type { NotificationRecord, NotificationSection } from "../../src/core/records/notifications";
import { daysOf } from "../days";
import type { ApiRequest } from "../http/api";
import { photoUrl } from "../people/icons";
import { personRow } from "../people/rows";
import type { Service } from "../service";
import type { NewsRow, Reader } from "./news";

const LONGEST_QUOTE = 120;

/**
 * The ampersand goes first: later it would also escape the ampersands of the entities just made,
 * and a quoted "<" would show up as "&lt;".
 */
const escape = (text: string) =>
  text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;").replaceAll('"', "&quot;");
/** In the marks that the page knows. */
export const bold = (name: string) => `<b>${escape(name)}</b>`;

/** For mails, which show no marks. */
export const withoutMarks = (html: string) =>
  html
    .replace(/<\/?b>/g, "")
    .replaceAll("&quot;", '"')
    .replaceAll("&gt;", ">")
    .replaceAll("&lt;", "<")
    .replaceAll("&amp;", "&");

/** Leads to a place within Kivora. */
export function linkTo({ pageOrigin }: Service, path: string): NotificationRecord["action"] {
  // The path has to begin with a slash, as those of placeOf do, since it follows straight on
  // /app_redirect.
  const url = `${pageOrigin}/app_redirect${path}`;
  return { action_type: "URL_ACTION", url_content: { url, url_type: "UNIVERSAL_LINK" } };
}

/** Under the days on which it happened. */
export function presentNews(
  request: Pick<ApiRequest, "service" | "parameters" | "context">,
  reader: Reader,
  rows: NewsRow[],
): NotificationSection[] {
  const { service } = request;
  const days = daysOf(request);
  const today = days.dayOf(service.now());
  // A Map keeps the order in which its keys were added, so the sections follow the order of the
  // rows.
  const sections = new Map<string, NotificationRecord[]>();
  for (const row of rows) {
    // Days are compared as numbers: if today is 100, a row of day 99 gives index 1, Yesterday. Day
    // 98, or a day still to come, finds nothing in the list and gets the words of its date.
    const name = ["Today", "Yesterday"][today - days.dayOf(row.news_date)] ?? days.wordsFor(row.news_date);
    if (!sections.has(name)) sections.set(name, []);
    sections.get(name)!.push(presentRow(service, reader, row));
  }
  return [...sections].map(([name, objects]) => ({ name, objects }));
}

export function presentRow(service: Service, reader: Reader, row: NewsRow): NotificationRecord {
  // The sentence of a connection names the child and not who acted, so the photo is the child's,
  // too.
  const shown = row.kind === "connection" ? row.child_id : row.person_id;
  return {
    display_type: "NEWS",
    html: describe(service, reader, row),
    image_url: photoUrl(service, shown && personRow(service.db, shown)?.photo),
    timestamp: row.news_date,
    action: linkTo(service, placeOf(row)),
  };
}

function describe({ db }: Service, reader: Reader, row: NewsRow): string {
  // An id that is null, a person who isn't found and an empty name all end as Somebody.
  const nameOf = (id: string | null) => bold((id && personRow(db, id)?.display_name) || "Somebody");
  const who = nameOf(row.person_id);
  switch (row.kind) {
    case "post": {
      const people = peopleOf(db, reader, row.item_id!);
      // A parent's list holds connected children only. If Ben posts work that is his and Ada's,
      // Ada's parent finds just Ada in it, and reads that Ben added a post to Ada's journal.
      if (people.some(({ person_id }) => person_id === row.person_id)) return `${who} added a new post`;
      if (reader.role === "student") return `${who} added a post to your journal`;
      return `${who} added a post to ${people.length === 1 ? `${bold(people[0]!.display_name)}’s journal` : `${people.length} journals`}`;
    }
    case "comment":
      return `${who} commented on ${postOf(db, reader, row)}${quote(row.text)}`;
    case "like":
      return `${who} liked ${postOf(db, reader, row)}`;
    case "note":
      return `${who} wrote a private note on ${postOf(db, reader, row)}`;
    case "teacher":
      return `${who} teaches this class now`;
    case "family":
      return `${who} can see ${nameOf(row.child_id)}’s journal now`;
    case "connection":
      // The page knows it by these words.
      return `Connection approved! Check out what's new in ${nameOf(row.child_id)}’s journal.`;
  }
}

function postOf(db: Service["db"], reader: Reader, { item_id }: NewsRow): string {
  const className = classWrittenFor(db, item_id!);
  // This comes before the question of the role, so students, too, read the class's name here and
  // not "your post".
  if (className) return `${bold(className)}’s post`;
  if (reader.role === "student") return "your post";
  // The people are sorted by name: Ada, Ben and Cleo become "the post of Ada and 2 more".
  const [first, ...others] = peopleOf(db, reader, item_id!);
  if (!first) return "a post";
  const name = bold(first.display_name);
  return others.length ? `the post of ${name} and ${others.length} more` : `${name}’s post`;
}

/** What a teacher has written for everybody is no child's own, and stands under the class's name in the journal, too. */
function classWrittenFor(db: Service["db"], itemId: string): string | undefined {
  // If the author is among the item's own people, no row comes back, and postOf goes on to name
  // the people instead.
  return db.column(
    `SELECT class_name FROM item JOIN class USING (class_id) WHERE item_id = @itemId AND is_for_everyone
     AND author_id NOT IN (SELECT person_id FROM item_person WHERE item_id = @itemId)`,
    { itemId },
  )[0];
}

/** Families hear of their own children only. */
function peopleOf(db: Service["db"], { role, personId }: Reader, itemId: string) {
  return db.all<{ person_id: string; display_name: string }>(
    `SELECT person_id, display_name FROM item_person JOIN person USING (person_id) WHERE item_id = @itemId
     AND (@isFamily = 0 OR person_id IN (SELECT child_id FROM connected_family WHERE parent_id = @personId))
     ORDER BY display_name`,
    { itemId, personId, isFamily: role === "parent" },
  );
}

function quote(text: string | null): string {
  if (!text) return "";
  // By whole letters: half an emoji is none.
  const letters = Array.from(text);
  const isLong = letters.length > LONGEST_QUOTE;
  // 120 letters stay whole, 121 are cut to 120 with … behind them. Escaping comes after the cut,
  // which could otherwise fall inside an entity.
  return `: “${escape(isLong ? `${letters.slice(0, LONGEST_QUOTE).join("").trimEnd()}…` : text)}”`;
}

function placeOf({ kind, class_id, child_id, item_id, private_note_id }: NewsRow): string {
  switch (kind) {
    case "note":
      return `/item/${item_id}/private_note/${private_note_id}`;
    case "teacher":
      return `/manage_co_teachers/${class_id}`;
    case "family":
      return `/manage_parents/${class_id}`;
    case "connection":
      return `/family/journals/${child_id}`;
    default:
      return `/item/${item_id}`;
  }
}
