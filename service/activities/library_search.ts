/*
 * Turns a question about the library into one SQL query and returns a page of rows with the key of
 * the next. The shelf gives the first condition, and each further part of the question adds its
 * own together with the value it needs, so what people type is bound and doesn't become part of
 * the SQL.
 */
import { folded } from "../../src/core/shared/search_text";
import { libraryScopes, type ActivityRow } from "../access/activities";
import type { Values } from "../database/database";
import { pageByKey } from "../database/page_by_key";
import { taughtSchools } from "../people/roles";
import type { Service } from "../service";
import { IS_TEST } from "./submissions";

export const PAGE_LENGTH = 24;

export type Shelf = "community" | "kivora" | "school" | "my_library";

export interface LibraryQuestion {
  shelf: Shelf;
  personId: string | undefined;
  grade?: string;
  subject?: string;
  /** Words that all have to stand in the name, the instructions or the keywords. */
  query?: string;
  /** One school or district of those that the person may open. */
  school?: string;
  author?: string;
  /** Only these. */
  ids?: readonly string[];
  startKey?: string;
  limit?: number;
}

const ON: Record<Shelf, string> = {
  community: `prompt_id IN (SELECT prompt_id FROM activity_audience WHERE audience = 'community_prod_v2')
    AND NOT ${IS_TEST}`,
  kivora: "prompt_id IN (SELECT prompt_id FROM activity_audience WHERE audience = 'kivora_content')",
  school: `prompt_id IN (
    SELECT prompt_id FROM activity_school WHERE scope_id IN (SELECT value FROM json_each(@scopes)))`,
  my_library: "author_id = @personId AND state = 'library'",
};

/** What stands on a shelf of the library, the newest first. The activities of a lesson are found in the lesson. */
export function findInLibrary(
  { db }: Pick<Service, "db">,
  {
    shelf,
    personId,
    grade,
    subject,
    query,
    school,
    author,
    ids,
    startKey,
    limit = PAGE_LENGTH,
  }: LibraryQuestion,
): { rows: ActivityRow[]; nextKey?: string } {
  const conditions = [ON[shelf], "class_id IS NULL", "container_id IS NULL"];
  const values: Values = {};
  if (shelf === "my_library") values.personId = personId;
  // A school counts only if it is among the person's own scopes: with scopes a and b, asking for c
  // leaves an empty list and finds nothing. So does a reader without an id.
  if (shelf === "school") {
    const scopes = personId ? libraryScopes(db, personId) : [];
    values.scopes = JSON.stringify(school ? scopes.filter((id) => id === school) : scopes);
  }
  // A lesson goes only if the count of schools that hide it equals the count of schools taught at:
  // with two schools, one hiding it isn't enough. Without schools nothing is left out.
  if (shelf === "kivora" && personId) {
    // Who teaches at two schools finds what one of them shows.
    conditions.push(`prompt_id NOT IN (
      SELECT prompt_id FROM hidden_lesson JOIN json_each(@schools) ON org_id = value
      GROUP BY prompt_id HAVING count(*) = json_array_length(@schools))`);
    values.schools = JSON.stringify(taughtSchools(db, personId).map(({ org_id }) => org_id));
  }
  if (grade && grade !== "All") {
    conditions.push("EXISTS (SELECT 1 FROM json_each(grade_levels) WHERE value = @grade)");
    values.grade = grade;
  }
  if (subject) {
    conditions.push("EXISTS (SELECT 1 FROM json_each(subjects) WHERE value = @subject)");
    values.subject = subject;
  }
  if (author) {
    conditions.push("author_id = @author");
    values.author = author;
  }
  // An empty list is still a condition and finds nothing; only a missing one leaves the search
  // open.
  if (ids) {
    conditions.push("prompt_id IN (SELECT value FROM json_each(@ids))");
    values.ids = JSON.stringify(ids);
  }
  // At most eight words count. Each becomes a condition of its own, so all have to be found, but
  // in any order and also inside longer words: "art" finds "party".
  for (const [index, word] of folded(query ?? "")
    .split(/\s+/)
    .filter(Boolean)
    .slice(0, 8)
    .entries()) {
    // The spaces keep a word from matching across the end of one field and the start of the next.
    // Without `coalesce`, an activity that has no keywords would make the whole text NULL and
    // never be found.
    conditions.push(
      `instr(folded(name || ' ' || text || ' ' || subjects || ' '
         || coalesce(json_extract(editorial, '$.search_keywords'), '')), @word${index}) > 0`,
    );
    values[`word${index}`] = word;
  }
  // The brackets keep an OR inside one condition from reaching into the others. The id settles the
  // order of activities with the same date, so a key marks one exact place.
  return pageByKey(db, {
    select: `SELECT * FROM activity WHERE ${conditions.map((one) => `(${one})`).join(" AND ")}`,
    values,
    order: ["create_date", "prompt_id"],
    limit,
    startKey,
  });
}
