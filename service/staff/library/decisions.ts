/*
 * Carries out what editors decide about activities offered to the community: approving one or
 * many, rejecting, and later changes of keywords or rating. Approvals and rejections go through
 * seenSubmission, which compares the version that the editor saw with the stored one. Then the
 * status changes, keepReview writes the review to activity_submission and noteDeed records who did
 * what, within one transaction for each activity. Unfit input is refused by throwing, though the
 * bulk call lists the activities it had to leave and goes on.
 */
import { ActivityLibrarySubmissionStatus } from "../../../src/core/records/enums";
import type { BulkApproval } from "../../../src/core/records/library_approval";
import { activityRow, type ActivityRow } from "../../access/activities";
import { changeActivity } from "../../activities/activities";
import { approveForCommunity, rejectForCommunity } from "../../activities/submissions";
import { noteDeed } from "../../core/deeds";
import { gone, overtaken, refused, ServiceError } from "../../http/errors";
import { idsIn } from "../../http/json_values";
import { personRow } from "../../people/rows";
import type { StaffRequest } from "../rights";

const { APPROVED, NOT_SUBMITTED } = ActivityLibrarySubmissionStatus;
const LONGEST_KEYWORDS = 5000;
const LONGEST_REASON = 1000;

/** What authors may have to change, by the codes that their editors tick. */
const REJECTION_REASONS: Record<string, string> = {
  copyright: "It shows pictures or texts of others. Use your own, or free ones, and say whose they are.",
  duplicate: "The Community Library has an activity like it. Show what is different about yours.",
  grades_and_subjects: "The grades or subjects don't fit what students are asked to do.",
  instructions: "Students can't tell from the instructions alone what they are to do.",
  personal_information:
    "It shows the name, face or work of a student. Leave out whatever tells who they are.",
  picture: "The example or template can't be read, or there is none.",
  other: "Something else. Tell the author in your own words.",
};

/**
 * The page offers these codes, and rejectSubmission accepts no others, so a new reason needs
 * adding in one place.
 */
export function rejectionReasons(): Record<string, string> {
  return REJECTION_REASONS;
}

/** What an editor decides about is what they have seen: the author may have changed or withdrawn it meanwhile. */
function seenSubmission({ service }: StaffRequest, promptId: string, version: unknown): ActivityRow {
  const activity = activityRow(service, promptId);
  // An unknown activity, one that belongs to a class and one that was withdrawn get the same
  // answer. An approved one passes this check.
  if (!activity || activity.class_id || activity.submission_status === NOT_SUBMITTED) {
    throw gone("This activity is no longer submitted.", "Its author may have withdrawn it.");
  }
  // The bulk call hands over whatever the JSON holds, hence the conversion: "3" matches version 3.
  // A missing version becomes NaN, which equals nothing, so it is refused as changed.
  if (Number(version) !== activity.version) {
    throw overtaken("This activity has changed.", "Please load the page again and look at it once more.");
  }
  return activity;
}

function ratingIn({ parameters }: StaffRequest, name: string): number {
  const rating = parameters.number(name);
  // A missing rating and a fraction such as 4.5 are refused alike.
  if (rating === undefined || !Number.isInteger(rating) || rating < 0 || rating > 5) {
    throw refused("Please choose a rating from 1 to 5.");
  }
  return rating;
}

/**
 * Puts the keywords into the editorial JSON and keeps its other fields. With {"x":1} and "moon"
 * the result is {"x":1,"search_keywords":"moon"}. Keywords beyond the limit are cut off without an
 * error.
 */
function keywordsOf({ editorial }: ActivityRow, search_keywords: string): string {
  const others = JSON.parse(editorial) as object;
  return JSON.stringify({ ...others, search_keywords: search_keywords.slice(0, LONGEST_KEYWORDS) });
}

/**
 * Opens no transaction itself, so callers must wrap it. Otherwise a failure halfway could leave an
 * approved activity without its review.
 */
function approve(request: StaffRequest, { prompt_id }: ActivityRow, rating: number): void {
  approveForCommunity(request.service, prompt_id);
  // An activity may have been rejected before and offered again, so the old codes and the old
  // reason are emptied here.
  keepReview(request, prompt_id, { ...reviewed(request), rating, rejection_codes: "[]", custom_reason: "" });
  noteDeed(request, prompt_id, `Approved for the community with ${rating} stars`);
}

/**
 * Stamps a review with the time and the editor. editApproved leaves this out, so changing a rating
 * names no new reviewer.
 */
const reviewed = ({ service, session }: StaffRequest) => ({
  review_date: service.now(),
  reviewer_id: session.personId,
});

/**
 * Makes sure that there is a row before changing it. An existing row keeps its submission date,
 * because the insert is ignored; a new one gets the present time.
 */
function keepReview(
  { service, db }: StaffRequest,
  prompt_id: string,
  review: Record<string, string | number>,
): void {
  // Some were offered before that was kept.
  db.run("INSERT OR IGNORE INTO activity_submission (prompt_id, submission_date) VALUES (@prompt_id, @now)", {
    prompt_id,
    now: service.now(),
  });
  db.change("activity_submission", { ...review, prompt_id });
}

export function approveSubmission(request: StaffRequest): void {
  const { db, parameters } = request;
  const activity = seenSubmission(request, parameters.text("prompt_id"), parameters.number("prompt_version"));
  // Read before the transaction starts, so a bad rating is refused with nothing written.
  const rating = ratingIn(request, "rating");
  db.transaction(() => {
    // Missing keywords count as empty here and replace those there were, unlike in editApproved,
    // where they are left alone.
    const editorial = keywordsOf(activity, parameters.typed("search_keywords") ?? "");
    changeActivity(db, activity.prompt_id, { editorial });
    approve(request, activity, rating);
  });
}

/** Where one can't be approved, the others are. */
export function approveSubmissions(request: StaffRequest): BulkApproval {
  const { service, db, parameters } = request;
  // One rating holds for the whole call, so a bad one refuses everything before the first activity
  // is touched.
  const rating = ratingIn(request, "bulk_rating");
  const errors: BulkApproval["errors"] = [];
  // Maps each activity's id to the version that the editor saw. When it is missing, nothing is
  // approved and the list of errors is empty.
  for (const [prompt_id, version] of Object.entries(parameters.record("item_approval_info") ?? {})) {
    try {
      // Each activity has its own transaction, so one that fails takes back its own writes and not
      // those of the others.
      db.transaction(() => approve(request, seenSubmission(request, prompt_id, version), rating));
    } catch (error) {
      // Refusals such as a stale version are collected. Any other error is a real failure and ends
      // the call.
      if (!(error instanceof ServiceError)) throw error;
      // The row is read again because seenSubmission threw instead of returning it. An activity
      // that no longer exists gets an empty title.
      const prompt_title = activityRow(service, prompt_id)?.name ?? "";
      errors.push({ prompt_info: { prompt_id, prompt_title } });
    }
  }
  return { errors };
}

/** What stands in the library keeps its place there, and what isn't sent is as a colleague has left it. */
export function editApproved(request: StaffRequest): void {
  const { service, db, parameters } = request;
  const activity = activityRow(service, parameters.text("prompt_id"));
  // Also catches an id that matches no activity, as its status is then undefined.
  if (activity?.submission_status !== APPROVED) {
    throw overtaken("This activity is no longer approved.", "Its author may have changed it.");
  }
  const { prompt_id } = activity;
  // Tells a rating that wasn't sent, which stays as it is, from one that was sent and is unfit,
  // which is refused before any keywords are written.
  const rating = parameters.has("rating") ? ratingIn(request, "rating") : undefined;
  const keywords = parameters.typed("search_keywords");
  db.transaction(() => {
    // Empty keywords were sent on purpose and clear the old ones; undefined means that they
    // weren't sent. With neither field sent, nothing is written or noted.
    if (keywords !== undefined) {
      changeActivity(db, prompt_id, { editorial: keywordsOf(activity, keywords) });
      noteDeed(request, prompt_id, "Changed the keywords");
    }
    if (rating !== undefined) {
      keepReview(request, prompt_id, { rating });
      noteDeed(request, prompt_id, `Changed the rating to ${rating} stars`);
    }
  });
}

/** The author hears what to change. */
export function rejectSubmission(request: StaffRequest): void {
  const { service, db, parameters } = request;
  const activity = seenSubmission(request, parameters.text("prompt_id"), parameters.number("prompt_version"));
  const { prompt_id, author_id, name } = activity;
  // Unknown codes are dropped without an error. Object.hasOwn keeps out inherited names such as
  // toString, which a plain lookup would find.
  const codes = idsIn(parameters.typed("rejection_codes")).filter((code) =>
    Object.hasOwn(REJECTION_REASONS, code),
  );
  if (!codes.length) throw refused("Please choose a reason.");
  const hasOther = codes.includes("other");
  // Own words are kept only along with the code "other". Trimming comes first, so a reason of mere
  // spaces ends up empty and is refused below.
  const custom_reason = hasOther
    ? (parameters.typed("submission_rejection_custom_reason") ?? "").trim().slice(0, LONGEST_REASON)
    : "";
  if (hasOther && !custom_reason) {
    throw refused("Please tell the author what to change.", "“Other” needs your own words.");
  }
  db.transaction(() => {
    rejectForCommunity(service, prompt_id);
    const rejection_codes = JSON.stringify(codes);
    keepReview(request, prompt_id, { ...reviewed(request), rejection_codes, custom_reason });
    noteDeed(request, prompt_id, `Rejected for the community: ${codes.join(", ")}`);
  });
  // The mail comes after the transaction, so no author hears of a rejection that was rolled back.
  // Without an author or an address the rejection stands and nothing is sent.
  const { email } = (author_id && personRow(db, author_id)) || {};
  if (!email) return;
  // The codes "instructions" and "other" become the sentence from the table and the editor's own
  // words. The lookup can't miss, because unknown codes were filtered out above.
  const reasons = codes.map((code) => (code === "other" ? custom_reason : REJECTION_REASONS[code]!));
  service.outbox.send({
    to: email,
    subject: `“${name}” isn't in the Community Library yet`,
    text: ["Kivora's editors ask you to change something before they can publish it.", ...reasons].join("\n"),
    link: `${service.pageOrigin}/#/activities/library`,
  });
}
