/*
 * Fills the demo with submissions in different states. Activities that are already approved get a
 * review made up from their own data. Then each entry of the list is inserted as an activity,
 * offered to the community and dated back, and those with a reason are rejected as well. The order
 * counts: a template comes before the activity that names it, and an activity before its
 * submission.
 */
import { insertActivity } from "../../activities/activities";
import { offerToCommunity, rejectForCommunity } from "../../activities/submissions";
import { DAY } from "../../days";
import { addDemoTemplate, demoItemId } from "../../journal/demo";
import { DEMO } from "../../people/demo";
import type { Service } from "../../service";

interface DemoSubmission {
  /**
   * Becomes the end of the activity's id: "colours" gives prompt.offered-colours. It must
   * therefore be unique in the list.
   */
  id: string;
  name: string;
  text: string;
  by: string;
  /**
   * Takes its type from addDemoTemplate, so a drawing that it doesn't accept fails to compile.
   */
  picture?: Parameters<typeof addDemoTemplate>[1]["drawing"];
  grades: string[];
  subjects: string[];
  /** How long ago it was offered. */
  days: number;
  /**
   * A rejection code. When it is set the submission is rejected, otherwise it stays waiting.
   */
  reason?: string;
}

/**
 * The position of an entry goes into the id of its template, so an entry put in between shifts the
 * ids of those after it.
 */
const SUBMISSIONS: DemoSubmission[] = [
  {
    id: "colours",
    name: "Colours of Autumn",
    by: DEMO.twoSchools,
    picture: "redLeaf",
    days: 6,
    text: "Collect five leaves. Sort them from light to dark and take a photo.",
    grades: ["K", "1"],
    subjects: ["art", "science"],
  },
  {
    id: "full-moon",
    name: "Draw the Full Moon",
    by: DEMO.coteacher,
    picture: "fullMoon",
    days: 4,
    text: "What do you see on the moon? Draw it, and tell us what it reminds you of.",
    grades: ["2", "3"],
    subjects: ["science", "writing"],
  },
  {
    id: "snail-sums",
    name: "Snail Sums",
    by: DEMO.coteacher,
    picture: "snails",
    days: 2,
    text: "Each snail carries a number. Put them in order and add the first two.",
    grades: ["1", "2"],
    subjects: ["math"],
  },
  {
    id: "kind-words",
    name: "A Kind Word a Day",
    by: DEMO.twoSchools,
    days: 0.2,
    text: "Record one kind thing that somebody said to you today.",
    grades: ["3", "4", "5"],
    subjects: ["sel"],
  },
  {
    id: "poster",
    name: "My Reading Poster",
    by: DEMO.twoSchools,
    picture: "book",
    days: 12,
    text: "Make a poster for a book that you like.",
    grades: ["4", "5"],
    subjects: ["reading"],
    reason: "instructions",
  },
];

/** Something to decide, and what was decided before. */
export function makeDemoSubmissions(service: Service): void {
  const { db } = service;
  const now = service.now();
  // The creation date serves as review date, and the offer is set a week before it. Ratings run
  // from 3 to 5 by the length of the name: 14 letters give 3 + 14 % 3 = 5.
  db.run(
    `INSERT INTO activity_submission (prompt_id, submission_date, review_date, reviewer_id, rating)
     SELECT prompt_id, create_date - @week, create_date, @staff, 3 + length(name) % 3
     FROM activity WHERE submission_status = 'approved'`,
    { week: 7 * DAY, staff: DEMO.staff },
  );
  for (const [index, submission] of SUBMISSIONS.entries()) {
    const { id, name, text, by, picture, days, reason } = submission;
    // The poster is at index 4, so its template gets number 1104. Entries without a picture have
    // no template.
    const template_item_id = picture ? demoItemId(1100 + index) : null;
    if (picture && template_item_id) {
      addDemoTemplate(service, { drawing: picture }, { item_id: template_item_id, author_id: by });
    }
    // Days may be a fraction, as in 0.2 for the kind words, and rounding keeps the date a whole
    // number.
    const submission_date = Math.round(now - days * DAY);
    const prompt_id = insertActivity(service, {
      prompt_id: `prompt.offered-${id}`,
      author_id: by,
      name,
      text,
      template_item_id,
      grade_levels: JSON.stringify(submission.grades),
      subjects: JSON.stringify(submission.subjects),
      create_date: submission_date - DAY,
    });
    offerToCommunity(service, prompt_id);
    // Puts the offer at its date in the past, so that the demo's submissions don't all seem to
    // come from this moment.
    db.put("activity_submission", { prompt_id, submission_date });
    if (!reason) continue;
    rejectForCommunity(service, prompt_id);
    // The review falls a day after the offer: the poster was offered 12 days ago and rejected 11
    // days ago.
    db.put("activity_submission", {
      prompt_id,
      submission_date,
      review_date: submission_date + DAY,
      reviewer_id: DEMO.staff,
      rejection_codes: JSON.stringify([reason]),
    });
  }
}
