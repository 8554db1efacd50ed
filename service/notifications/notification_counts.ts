import type { ParentCounts, StudentClassCounts, TeacherClassCounts } from "../../src/core/records/dashboard";
import { countToDo } from "../activities/answers";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { countWaiting } from "../journal/approval";
import { unseenPosts } from "../journal/counts";
import { countUnreadNews } from "./news";
import type { Actor, Session } from "../rights";
import { countPendingFamilies } from "../people/present_class";
import { rolesOf } from "../people/roles";
import type { Service } from "../service";

/** Milliseconds between two questions of a page in use, and of one that lies forgotten in a tab. */
const INTERVAL = { active: 10_000, longest: 60_000 };

export function teacherCounts(db: Database, personId: string): Record<string, TeacherClassCounts> {
  return countsByClass(db, personId, "teacher", (classId) => teacherClassCounts(db, personId, classId));
}

export function teacherClassCounts(db: Database, personId: string, classId: string): TeacherClassCounts {
  return {
    notification_count: countUnreadNews(db, { role: "teacher", personId, classId }),
    unapproved_item_count: countWaiting(db, classId),
    unapproved_parent_count: countPendingFamilies(db, classId),
  };
}

/** On the device of a class only those of that class. */
export function studentCounts(service: Service, session: Actor): Record<string, StudentClassCounts> {
  const { personId } = session;
  const count = (classId: string) => studentClassCounts(service, personId, classId);
  if (session.kind === "class") return { [session.classId]: count(session.classId) };
  return countsByClass(service.db, personId, "student", count);
}

export function studentClassCounts(service: Service, personId: string, classId: string): StudentClassCounts {
  return {
    notification_count: countUnreadNews(service.db, { role: "student", personId, classId }),
    assigned_prompt_count: countToDo(service, personId, classId),
  };
}

export function parentCounts(db: Database, personId: string): ParentCounts {
  const news = countUnreadNews(db, { role: "parent", personId, classId: "" });
  return {
    notification_count: news + countNewWaits(db, personId),
    unseen_item_count: unseenPosts(db, personId),
  };
}

/** The children into whose journals a teacher still has to let them, until they have read that among their notifications. */
function countNewWaits(db: Database, personId: string): number {
  return db.count(
    `SELECT count(*) FROM family WHERE parent_id = @personId AND approved = 0 AND create_date > coalesce(
       (SELECT read_date FROM news_read WHERE person_id = @personId AND class_id = ''), 0)`,
    { personId },
  );
}

/** All that waits for somebody, whatever their role: people see it before they switch to the account. */
export function countNews(db: Database, personId: string): number {
  const classes = Object.values(teacherCounts(db, personId)).flatMap((counts) => Object.values(counts));
  return classes.reduce((sum, count) => sum + count, parentCounts(db, personId).notification_count);
}

function countsByClass<Counts>(
  db: Database,
  personId: string,
  role: "teacher" | "student",
  count: (classId: string) => Counts,
): Record<string, Counts> {
  const classIds = db.column(
    `SELECT class_id FROM present_member JOIN class USING (class_id)
     WHERE person_id = @personId AND role = @role AND archive_date IS NULL`,
    { personId, role },
  );
  return Object.fromEntries(classIds.map((classId) => [classId, count(classId)]));
}

/** Pages ask for the counts again and again; one that nobody uses is told to ask less often. */
export function pollCounts({ service, db, parameters, session }: ApiRequest<Session>) {
  const { personId } = session;
  const isInUse =
    parameters.optionalText("user_active") === "active" &&
    parameters.optionalText("page_active") !== "hidden";
  const current = parameters.number("current_interval") ?? INTERVAL.active;
  const pace = {
    is_poll_enabled: true,
    interval: isInUse ? INTERVAL.active : Math.min(Math.max(current, INTERVAL.active) * 2, INTERVAL.longest),
  };
  // A class's device on which nobody has picked their name only asks whether it is still signed in.
  if (!personId) return pace;
  const roles = session.kind === "class" ? ["student"] : rolesOf(db, personId);
  const role = parameters.optionalText("role") ?? "student";
  return {
    ...(role === "teacher" &&
      roles.includes(role) && { teacher_notification_count: teacherCounts(db, personId) }),
    ...(role === "parent" &&
      roles.includes(role) && { parent_notification_count: parentCounts(db, personId) }),
    ...(role === "student" && {
      student_notification_count: studentCounts(service, { ...session, personId }),
    }),
    ...pace,
  };
}
