/*
 * Pins down the pasted text of both student reports, blank lines included, and the narrower
 * selection that families get. Small factories build the columns in memory. Each test compares the
 * full text first and later marks records as is_for_teachers to see them drop out for families.
 * Those marks change the fixtures in place, so the order of the checks matters.
 */
import { beforeAll, expect, test } from "vitest";
import type { StateInClass } from "../../core/records/activity_states";
import { APPROVAL_STATUS } from "../../core/records/enums";
import { NO_SKILL_TAGGED } from "../../core/records/progress";
import type { SkillRecord } from "../../core/records/skill";
import { loadi18nNamespaces } from "../../strings";
import type { ActivityColumn, SkillColumn } from "../data/columns";
import { buildActivityReport, FOR_FAMILIES } from "./activity_report";
import { findShownSkills, forFamilies, writeSkillReport } from "./skill_report";

// The expected texts contain translated wording, so the strings have to be there before either
// test runs.
beforeAll(loadi18nNamespaces);

/**
 * Local noon on March 9, 2026, in seconds as the records carry it; months count from 0, so 2 is
 * March.
 */
const date = new Date(2026, 2, 9, 12).getTime() / 1000;

/**
 * One activity with a single cell, that of Ada. "Moon" gets the id "prompt.moon", hence the link
 * ending in /a/moon, and only the name "Undated" leaves out the publish date.
 */
function column(
  name: string,
  approval_status: APPROVAL_STATUS,
  { state = "published", score }: { state?: StateInClass; score?: number } = {},
): ActivityColumn {
  const prompt_id = `prompt.${name.toLowerCase()}`;
  return {
    activity: { prompt_id, name, state, publish_date: name === "Undated" ? undefined : date },
    cells: new Map([["ada", { prompt_id, student_id: "ada", approval_status, score }]]),
  };
}

const ada = { display_name: "Ada", person_id: "ada" };

test("a report about activities can be pasted as it is", () => {
  // The text groups these by status and not in the order given: Moon comes first here but last
  // there, as the completed one. Tide is scheduled and shows neither date nor link, although its
  // publish_date is set.
  const columns = [
    column("Moon", APPROVAL_STATUS.APPROVED, { score: 3 }),
    column("Tide", APPROVAL_STATUS.NOT_STARTED, { state: "scheduled" }),
    column("Sand", APPROVAL_STATUS.DRAFT, { state: "archived" }),
    column("Undated", APPROVAL_STATUS.DRAFT),
    column("Salt", APPROVAL_STATUS.TO_BE_REVIEWED),
  ];
  expect(buildActivityReport(ada, columns, 4).plainTextReport).toBe(
    `Progress Report - Ada
1/5 Activities completed

Summary
1 Not Started
2 Drafts
1 Waiting for Approval
1 Completed

1 Not Started

Tide (Scheduled)


2 Drafts

Sand (Archived)
(http://localhost/a/sand)

Undated
(http://localhost/a/undated)


1 Waiting for Approval

Salt - Mar 9
(http://localhost/a/salt)


1 Completed

Moon - Mar 9
3/4 Stars
(http://localhost/a/moon)


`,
  );
  // Families read neither what waits for the teacher nor what is still to come.
  const forFamily = buildActivityReport(ada, columns, 4, FOR_FAMILIES);
  // Tide and Salt drop out of the five, which leaves Moon, Sand and Undated with one of them
  // completed.
  expect(forFamily.plainTextReport).toContain("1/3 Activities completed");
  expect(forFamily.plainTextReport).not.toMatch(/Tide|Salt/);
  // Salt alone: a count of 0 is how the report screen knows that there is nothing to send.
  expect(buildActivityReport(ada, [columns[4]!], 4, FOR_FAMILIES).assignedCount).toBe(0);
  const [moon] = columns;
  // Changes the cell inside columns, so it has to come after the checks that still count Moon for
  // families.
  moon!.cells.get("ada")!.is_for_teachers = true;
  expect(buildActivityReport(ada, [moon!], 4, FOR_FAMILIES).assignedCount).toBe(0);
});

test("a report about skills names them in order, and posts without one", () => {
  // Makes one post for each name and uses the index as score, so the first post is unrated and the
  // second has 1 star. Without names there is no cell at all.
  const skill = (id: string, display_name: string, ...names: (string | undefined)[]): SkillColumn => {
    const posts = names.map((name, index) => ({
      item_id: `${id}${index}`,
      tag_ids: [],
      score: index,
      create_date: date,
      in_response_to_prompt_name: name,
    }));
    const cell = { skill_id: id, student_id: "ada", count: posts.length, score: 0, item_summaries: posts };
    return {
      skill: { id, display_name } as SkillRecord,
      cells: new Map(posts.length ? [["ada", cell]] : []),
    };
  };
  // Sorted, these become Counts, Writes and then the untagged one, whose display name is empty.
  // Sings has no posts and is missing from the text.
  const columns = [
    skill("s2", "Writes", undefined, "Moon"),
    skill(NO_SKILL_TAGGED, "", undefined),
    skill("s1", "Counts", "Tide"),
    skill("s3", "Sings"),
  ];
  expect(writeSkillReport("Ada", findShownSkills("ada", columns), 4)).toBe(
    `Progress Report - Ada

Counts (1 response)

Tide - Mar 9
(http://localhost/app_redirect/item/s10)


Writes (2 responses)

March 9, 2026
(http://localhost/app_redirect/item/s20)

Moon - Mar 9
1/4 Stars
(http://localhost/app_redirect/item/s21)


Untagged (1 response)

March 9, 2026
(http://localhost/app_redirect/item/${NO_SKILL_TAGGED}0)

`,
  );
  // Ben has no cell in any column, so the result lacks even the title.
  expect(writeSkillReport("Ben", findShownSkills("ben", columns), 4)).toBe("");
  const [writes] = columns;
  // With both of its posts kept for teachers, Writes disappears as a whole, while Counts stays.
  for (const post of writes!.cells.get("ada")!.item_summaries!) post.is_for_teachers = true;
  const forFamily = writeSkillReport("Ada", forFamilies(findShownSkills("ada", columns)), 4);
  expect(forFamily).toContain("Counts");
  expect(forFamily).not.toContain("Writes");
});
