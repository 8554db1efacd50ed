/*
 * Answers what a person may see of a class's activities: the paged feed, the counts for the
 * calendar, a single day, and one activity with its answers. The first three share `classScope`,
 * which turns the viewer's relation to the class into an SQL condition and its values, so that
 * feed and calendar agree on what is visible. The last goes through `visibleActivity` instead, and
 * then sifts the answers by the reader's rights to the class's posts.
 */
import type { RecordList } from "../../src/core/records/account";
import type { Activity, ActivityAssignee } from "../../src/core/records/activity";
import { APPROVAL_STATUS } from "../../src/core/records/enums";
import type { CalendarDayCount } from "../../src/core/records/item";
import {
  IS_ASSIGNED,
  IS_IN_FEEDS,
  IS_SHOWN,
  viewerInClass,
  type ActivityRow,
  type ActivityViewer,
} from "../access/activities";
import { viewersOf } from "../access/posts";
import type { Values } from "../database/database";
import { pageByKey } from "../database/page_by_key";
import { DAY, daysOf, quarterOf } from "../days";
import type { ApiRequest } from "../http/api";
import { itemRows } from "../journal/items";
import { presentItems } from "../journal/presenters";
import { allow, type Session } from "../rights";
import { photoUrl } from "../people/icons";
import { list } from "../http/record_list";
import type { PersonRow } from "../people/rows";
import { requestedClass } from "../people/requested_class";
import { visibleActivity } from "./activities";
import { answersTo, answerStatus, countToDo, PROGRESS, type AnswerRow } from "./answers";
import { presentActivities, presentActivity } from "./presenters";

const PAGE_LENGTH = 20;
const MOST_DAYS = 400;

/**
 * A single day comes without `last_key`, as it isn't paged. The count of what is still to do goes
 * to students alone.
 */
interface ActivityFeedPage {
  prompts: RecordList<Activity>;
  last_key?: string;
  assigned_prompt_count?: number;
}

/**
 * The condition names its values by placeholder, so a query that uses one has to be given the
 * other as well.
 */
interface ClassScope {
  viewer: ActivityViewer;
  condition: string;
  values: Values;
}

/** The activities of a class, as one person may see them. */
function classScope({ db, parameters, session }: ApiRequest<Session>): ClassScope {
  const { class_id } = requestedClass({ db, parameters });
  const viewer = viewerInClass(db, session, class_id);
  allow(viewer !== undefined);
  // Each entry narrows what the others leave, as they are joined by AND. One that contains an OR
  // needs brackets of its own.
  const conditions = ["class_id = @classId", IS_IN_FEEDS];
  // Managers pass both tests by and so see what isn't shown yet. Students have to pass both:
  // shown, and meant for them.
  if (viewer.relation !== "manager") conditions.push(IS_SHOWN);
  if (viewer.relation === "student") conditions.push(IS_ASSIGNED);
  const folderId = parameters.optionalText("folder_id") ?? parameters.optionalText("tag_id");
  // The id is bound as a value and never becomes part of the SQL text.
  if (folderId) conditions.push("prompt_id IN (SELECT prompt_id FROM activity_tag WHERE tag_id = @folderId)");
  return {
    viewer,
    condition: conditions.join(" AND "),
    values: {
      classId: class_id,
      ...(viewer.relation === "student" && { viewerId: viewer.personId }),
      ...(folderId && { folderId }),
    },
  };
}

/** A page of the class's activities: those on top, then the newest. */
export function classActivities(request: ApiRequest<Session>): ActivityFeedPage {
  const { service, db, parameters } = request;
  const { viewer, condition, values } = classScope(request);
  const states = (parameters.optionalText("prompt_states") ?? "").split(",");
  // The states travel as one JSON value, so their number doesn't change the SQL: "draft,published"
  // becomes a list of two.
  const conditions = [condition, "state IN (SELECT value FROM json_each(@states))"];
  if (viewer.relation === "student") {
    // The SQL comes from `PROGRESS`, and the request only switches entries on. Two at once narrow
    // the result to what meets both.
    for (const [filter, isSo] of Object.entries(PROGRESS)) if (parameters.flag(filter)) conditions.push(isSo);
  }
  // `prompt_id` closes the order because pins and dates can be equal. Without it the next page
  // could repeat or skip activities that share a date.
  const { rows, nextKey } = pageByKey<ActivityRow>(db, {
    select: `SELECT * FROM activity WHERE ${conditions.join(" AND ")}`,
    values: { ...values, states: JSON.stringify(states) },
    order: ["is_pinned", "publish_date", "prompt_id"],
    limit: PAGE_LENGTH,
    startKey: parameters.optionalText("start_key"),
  });
  // The count is asked for the class as a whole: it gets neither the folder nor the states and
  // progress chosen for the page.
  return {
    prompts: list(presentActivities(service, rows, () => viewer)),
    last_key: nextKey,
    ...(viewer.relation === "student" && {
      assigned_prompt_count: countToDo(service, viewer.personId!, parameters.text("class_id")),
    }),
  };
}

/** How many activities there are on each day that the calendar shows, the empty ones too. */
export function activityCounts(request: ApiRequest<Session>): { counts: RecordList<CalendarDayCount> } {
  const { service, db, parameters } = request;
  const { condition, values } = classScope(request);
  const days = daysOf(request);
  const first = days.dayOf(parameters.number("start_timestamp") ?? service.now());
  // The end is exclusive, so one is taken off before the day is found. An end at the very start of
  // day 31 gives day 30 as the last, not an extra empty day.
  const last = days.dayOf((parameters.number("end_timestamp") ?? service.now() + 31 * DAY) - 1);
  // The range isn't part of the query: all visible activities are grouped by quarter, `days.count`
  // gathers the quarters into the viewer's days, and the wanted days are picked out below.
  const quarters = db.all<{ quarter: number; count: number }>(
    `SELECT ${quarterOf("publish_date")} AS quarter, count(*) AS count
     FROM activity WHERE ${condition} GROUP BY quarter ORDER BY quarter`,
    values,
  );
  const counts = days.count(quarters);
  // Both ends count, so days 10 to 12 give 3. An end before the start gives 0 and not a negative
  // length, and a very long range is cut at `MOST_DAYS`.
  const length = Math.min(Math.max(last - first + 1, 0), MOST_DAYS);
  return {
    counts: list(
      Array.from({ length }, (_, index) => ({
        timestamp: (first + index) * DAY,
        count: counts.get(first + index) ?? 0,
      })),
    ),
  };
}

/** The activities of the viewer's day in which the instant lies. */
export function activitiesOfDay(request: ApiRequest<Session>): ActivityFeedPage {
  const { service, db, parameters } = request;
  const { viewer, condition, values } = classScope(request);
  const days = daysOf(request);
  // The end belongs to the next day, so an activity published exactly at the change of day appears
  // in one day and not in two.
  const { start, end } = days.spanOf(days.dayOf(parameters.number("timestamp") ?? service.now()));
  // Pins play no part here, unlike in the feed: the newest comes first, up to 500.
  const rows = db.all<ActivityRow>(
    `SELECT * FROM activity WHERE ${condition} AND publish_date >= @start AND publish_date < @end
     ORDER BY publish_date DESC, prompt_id DESC LIMIT 500`,
    { ...values, start, end },
  );
  return { prompts: list(presentActivities(service, rows, () => viewer)) };
}

/** One activity, and all that its class has answered. Students find themselves, and what the class may see of others. */
export function activityResponses(request: ApiRequest<Session>): {
  prompt: Activity;
  assignees: ActivityAssignee[];
} {
  const { service, db, session } = request;
  const { activity, viewer } = visibleActivity(request);
  const prompt = presentActivity(service, activity, viewer);
  // An activity in a library has no class, hence nobody to answer it.
  if (!activity.class_id) return { prompt, assignees: [] };
  // Presented a second time as a manager sees it, to get the full list of assignees. It is used
  // below for managers alone, so students don't learn from it who else was chosen.
  const assigned = presentActivity(service, activity, { relation: "manager" }).assignee_ids!.objects;
  const answers = answersTo(db, [activity.prompt_id]);
  // This is the reader of the class's posts, a separate matter from the viewer of the activity:
  // the rights to answers hang on it.
  const [reader] = viewersOf(db, session, activity.class_id);
  allow(reader !== undefined);
  const isManager = reader.relation === "manager";
  const seesClass =
    reader.relation === "student" &&
    reader.settings.approved_items_visible_to_class &&
    // In the course of a learning platform each student works alone.
    !session.isLti;
  const isOwn = ({ person_id }: AnswerRow) => reader.isKnown && person_id === reader.personId;
  // Managers get every answer, drafts and private ones included. Others never get a private one.
  // Of the rest they see their own in any status, and those of classmates once approved, if the
  // class may see them.
  const seen = answers.filter(
    (answer) =>
      isManager ||
      (!answer.is_private &&
        (isOwn(answer) || (seesClass && answer.approval_status === APPROVAL_STATUS.APPROVED))),
  );
  // Whoever has answered isn't told that they haven't, where only teachers see what they have made.
  const hasAnswered = answers.some(
    (answer) => isOwn(answer) && answer.approval_status !== APPROVAL_STATUS.DRAFT,
  );
  // Keyed by post so that each person's answers can be looked up below. Posts without a rear image
  // get the main one in its place.
  const posts = new Map(
    presentItems(
      service,
      itemRows(
        db,
        seen.map(({ item_id }) => item_id),
      ),
      () => reader,
    ).map((item) => [item.item_id, { ...item, rear_image_url: item.rear_image_url ?? item.main_image_url }]),
  );
  // Managers find all who were assigned and also those who answered without being assigned now.
  // Others find the authors of what they may see, and themselves while they have handed in
  // nothing. Ids that occur twice do no harm, as the query asks for membership.
  const people = db.all<Pick<PersonRow, "person_id" | "display_name" | "photo">>(
    `SELECT person_id, display_name, photo FROM person WHERE person_id IN (SELECT value FROM json_each(@ids))
     ORDER BY folded(display_name)`,
    {
      ids: JSON.stringify(
        isManager
          ? [...assigned, ...answers.map(({ person_id }) => person_id)]
          : [
              ...(reader.isKnown && !hasAnswered ? [reader.personId] : []),
              ...seen.map(({ person_id }) => person_id),
            ],
      ),
    },
  );
  return {
    prompt,
    assignees: people.map(({ person_id, display_name, photo }) => {
      // Taken from `seen`, so the status can't give away an answer that the reader isn't shown.
      const own = seen.filter((answer) => answer.person_id === person_id);
      const status = answerStatus(own);
      // Screens show the first: the one that the status tells of.
      const first = own.find((answer) => answerStatus([answer]) === status);
      // The set puts the telling answer in front and drops its second mention: with a and b, and b
      // chosen, the order is b, a. For somebody without answers `first` is undefined and falls
      // out, as does an answer whose post wasn't presented.
      return {
        identifier: person_id,
        person_id,
        display_name,
        profile_photo_url: photoUrl(service, photo),
        response_status: status,
        responses: list(
          [...new Set([first, ...own])].flatMap((answer) => (answer && posts.get(answer.item_id)) ?? []),
        ),
      };
    }),
  };
}
