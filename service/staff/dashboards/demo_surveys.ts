/*
 * Fills the survey table of the demo with a few fixed answers from teachers, families and an
 * administrator, so that both kinds of survey have something to show.
 */
import { DAY } from "../../days";
import { DEMO } from "../../people/demo";
import type { Service } from "../../service";

/**
 * The order matters, as the place in the list gives each answer its id and its date.
 */
const SURVEYS: [
  type: "satisfaction" | "nps",
  personId: string,
  role: "teacher" | "parent" | "org_admin",
  score: number,
  days: number,
  comment: string,
][] = [
  ["satisfaction", DEMO.teacher, "teacher", 5, 30, "My class asks for Kivora every morning."],
  ["satisfaction", DEMO.coteacher, "teacher", 4, 180, "Folders are a great help."],
  ["satisfaction", DEMO.family, "parent", 5, 30, "I love to hear Felix read."],
  ["satisfaction", DEMO.family2, "parent", 4, 180, ""],
  ["satisfaction", DEMO.schoolAdmin, "org_admin", 4, 30, "Easy to set up."],
  ["nps", DEMO.teacher, "teacher", 9, 90, ""],
  ["nps", DEMO.family, "parent", 10, 90, "Already told my sister."],
];

export function makeDemoSurveys({ db, now }: Service): void {
  // The first answer becomes survey.1 and is dated one day back, the seventh survey.7 and seven
  // days back. Only answers at 30 days count as initial.
  for (const [index, [survey_type, person_id, user_role, score, days, comment]] of SURVEYS.entries()) {
    db.put("survey", {
      survey_id: `survey.${index + 1}`,
      survey_type,
      person_id,
      user_role,
      score,
      days,
      comment,
      is_initial: days === 30,
      response_date: now() - (index + 1) * DAY,
    });
  }
}
