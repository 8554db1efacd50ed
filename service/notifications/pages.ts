/*
 * Builds the notification page for a teacher of a class, a student of a class, and a parent. The
 * three entry points first check the session's rights, then let readPage fetch one page of news,
 * and take the counts of their role afterwards, so a request that also marks news as read is
 * counted after that. For teachers and parents, withWaiting puts rows about what is still open
 * above the news. The request's start_key tells a later page from the first one: later pages
 * neither mark news as read nor repeat the waiting rows.
 */
import type {
  NotificationPage,
  NotificationRecord,
  NotificationSection,
} from "../../src/core/records/notifications";
import { parentCounts, studentClassCounts, teacherClassCounts } from "./notification_counts";
import type { ApiRequest } from "../http/api";
import { allow, type Actor, type PersonSession } from "../rights";
import { rolesOf } from "../people/roles";
import { isStudentOf, isTeacherOf, seesClass } from "../people/rights";
import { listNews, markNewsRead, type Reader } from "./news";
import { bold, linkTo, presentNews } from "./present_news";

/** Behind what waits for the reader. */
const WAITING_COLOR = "#f5d0d5";

export function teacherNotifications(request: ApiRequest<PersonSession>): NotificationPage {
  const { service, db, parameters, session } = request;
  const classId = parameters.text("class_id");
  // The class id comes from the request, so it is checked against the signed-in person before it
  // reaches a query or a link.
  allow(isTeacherOf(db, session.personId, classId));
  const page = readPage(request, { role: "teacher", personId: session.personId, classId });
  const counts = teacherClassCounts(db, session.personId, classId);
  const { unapproved_item_count: posts, unapproved_parent_count: families } = counts;
  const waits = (count: number, one: string, many: string) => `<b>${count}</b> ${count === 1 ? one : many}`;
  // A count of 0 leaves a bare 0 in the list, and the filter takes it out: with 2 posts and no
  // families, [row, 0] becomes [row].
  const waiting = [
    posts && {
      html: waits(posts, "post waits for your approval", "posts wait for your approval"),
      action: linkTo(service, `/class/${classId}/display/unapproved`),
    },
    families && {
      html: waits(families, "family member waits to be let in", "family members wait to be let in"),
      action: linkTo(service, `/unapproved_parents/${classId}`),
    },
  ].filter((row) => typeof row === "object");
  return { ...page, counts, sections: withWaiting(request, waiting, page.sections) };
}

export function studentNotifications(request: ApiRequest<Actor>): NotificationPage {
  const { service, db, parameters, session } = request;
  const { personId } = session;
  const classId = parameters.text("class_id");
  // Seeing the class isn't enough: the news is read for the role of a student, so the reader must
  // be one of this class.
  allow(seesClass(db, session, classId) && isStudentOf(db, personId, classId));
  const page = readPage(request, { role: "student", personId, classId });
  return { ...page, counts: studentClassCounts(service, personId, classId) };
}

/** Of all children together, whichever class leads there. */
export function parentNotifications(request: ApiRequest<PersonSession>): NotificationPage {
  const { db, session } = request;
  const { personId } = session;
  allow(rolesOf(db, personId).includes("parent"));
  const page = readPage(request, { role: "parent", personId, classId: "" });
  const names = db.column(
    `SELECT display_name FROM family JOIN person ON person_id = child_id
     WHERE parent_id = @personId AND approved = 0 ORDER BY display_name`,
    { personId },
  );
  // bold escapes the name for the html, while the alert's message holds it as it is and has to be
  // shown as text.
  const waiting = names.map((name) => ({
    html: `A teacher still has to let you into ${bold(name)}’s journal`,
    action: {
      action_type: "ALERT_ACTION" as const,
      alert_content: {
        title: "Waiting for Approval",
        message: `You will see ${name}'s journal as soon as their teacher has let you in.`,
      },
    },
  }));
  return {
    ...page,
    counts: parentCounts(db, personId),
    sections: withWaiting(request, waiting, page.sections),
  };
}

/** What was counted as new is read with the first page that shows it. */
function readPage(request: ApiRequest<Actor>, reader: Reader): Omit<NotificationPage, "counts"> {
  const { service, db, parameters } = request;
  const startKey = parameters.optionalText("start_key");
  const { rows, nextKey } = listNews(db, reader, startKey);
  // The rows are listed first, so the page comes from the state before the mark.
  if (parameters.flag("clear_unread_count") && !startKey) markNewsRead(db, reader, service.now());
  return { sections: presentNews(request, reader, rows), last_key: nextKey };
}

type Waiting = Pick<NotificationRecord, "html" | "action">;

/** What holds now stands above what has happened, on the first page only. */
function withWaiting(
  { service, parameters }: ApiRequest,
  waiting: Waiting[],
  sections: NotificationSection[],
): NotificationSection[] {
  if (!waiting.length || parameters.has("start_key")) return sections;
  const objects = waiting.map((row) => ({
    ...row,
    display_type: "WAITING",
    background_color: WAITING_COLOR,
    timestamp: service.now(),
  }));
  // This section has no name, unlike those that presentNews makes by day.
  return [{ objects }, ...sections];
}
