import { APPROVAL_STATUS } from "../../src/core/records/enums";
import { NO_SKILL_TAGGED } from "../../src/core/records/progress";
import {
  ON_BLOG,
  SEES,
  viewersOf,
  viewerValues,
  type ItemRow,
  type Relation,
  type Viewer,
} from "../access/posts";
import type { Database, Values } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone } from "../http/errors";
import { allow, type PersonSession, type Session } from "../rights";
import { classRow, personRow, type ClassRow } from "../people/rows";
import { isFamilyOf, isShownAtSchool, managesStudent } from "../people/rights";
import { teachersFolder } from "./teachers_folders";

/** A set of posts, as one person may see it. Feeds, calendars, counts and exports read it in their own way. */
export interface Scope {
  condition: string;
  values: Values;
  viewerOf(item: Pick<ItemRow, "item_id" | "class_id">): Viewer;
  /** Which of them the viewer teaches: of those alone they may ask for a teachers' folder, or for a group of students. */
  managed?: string;
  /** The same without the filters of the request. */
  whole?: Scope;
}

type FilterRequest = Pick<ApiRequest, "parameters">;
type ScopeRequest<Who extends Session = Session> = Pick<ApiRequest<Who>, "db" | "parameters" | "session">;

export const IS_WAITING = `item.approval_status = ${APPROVAL_STATUS.TO_BE_REVIEWED}`;

const IS_BLOG_ON = `(SELECT json_extract(class.settings, '$.blog_enabled') FROM class
  WHERE class.class_id = item.class_id)`;

/** Whether approving a post also puts it on the blog of its class. */
export const IS_FOR_BLOG = `(item.is_on_blog != ${ON_BLOG.no} AND coalesce(${IS_BLOG_ON}, 0))`;

/** Approved for the journal, but not yet for the blog. Nobody decides about that while the class has none. */
export const WAITS_FOR_BLOG = `item.is_on_blog = ${ON_BLOG.wished}
  AND item.approval_status = ${APPROVAL_STATUS.APPROVED} AND ${IS_FOR_BLOG}`;

/** A draft shows nothing yet. */
export const SHOWS_SKILLS = `item.approval_status IN (${APPROVAL_STATUS.APPROVED}, ${APPROVAL_STATUS.TO_BE_REVIEWED})`;

/** The strongest of what somebody is to the class that a request names. */
export function classViewer({ db, parameters, session }: ScopeRequest): Viewer {
  const classId = parameters.text("class_id");
  if (!classRow(db, classId)) throw gone("This class no longer exists.");
  const [viewer] = viewersOf(db, session, classId);
  allow(viewer !== undefined && viewer.relation !== "colleague");
  return viewer;
}

/** The journal of a class. What waits for approval is shown to teachers in a queue of its own. */
export function classScope(request: ScopeRequest, viewer = classViewer(request)): Scope {
  const scope = inClass(viewer);
  if (viewer.relation === "manager") scope.condition += ` AND NOT ${IS_WAITING}`;
  return filtered(request, scope);
}

export function queueScope(request: ScopeRequest): Scope {
  const viewer = classViewer(request);
  allow(viewer.relation === "manager");
  return filtered(request, inClass(viewer));
}

function inClass(viewer: Viewer): Scope {
  return {
    condition: `item.class_id = @classId AND ${SEES[viewer.relation]}`,
    values: { classId: viewer.classRow!.class_id, ...viewerValues(viewer) },
    viewerOf: () => viewer,
    managed: viewer.relation === "manager" ? "TRUE" : undefined,
  };
}

/** What families see of their children: of all, or of one in one class. */
export function familyScope(request: ScopeRequest<PersonSession>, childId?: string, classId?: string): Scope {
  const { db, session } = request;
  if (childId) allow(isFamilyOf(db, session.personId, childId));
  const scope: Scope = {
    condition: `item.item_id IN (
        SELECT item_id FROM item_person JOIN connected_family ON child_id = person_id
        WHERE parent_id = @viewerId AND (@childId IS NULL OR child_id = @childId))
      ${classId ? "AND item.class_id = @classId" : ""} AND ${SEES.family}`,
    values: { viewerId: session.personId, childId, classId },
    viewerOf: viewerFinder(db, session, ["family"]),
  };
  return filtered(request, scope, ["folder"]);
}

/** One student's work in all classes of a school, for its administrators and those who teach the student. */
export function schoolScope(request: ScopeRequest<PersonSession>): Scope {
  const { db, parameters, session } = request;
  const named = parameters.text("student_id");
  const studentId = personRow(db, named)?.person_id ?? named;
  const classes = db.all<ClassRow>(
    `SELECT class.* FROM class WHERE org_id = @orgId AND class_id IN (
       SELECT class_id FROM item JOIN item_person USING (item_id) WHERE person_id = @studentId
       UNION SELECT class_id FROM class_member WHERE person_id = @studentId AND role = 'student')`,
    { orgId: parameters.text("org_id"), studentId },
  );
  const relations: Relation[] = ["manager", "colleague"];
  const find = viewerFinder(db, session, relations);
  const idsBy = (relation: Relation) =>
    JSON.stringify(
      classes
        .map(({ class_id }) => class_id)
        .filter((class_id) => viewersIn(db, session, class_id, relations)[0]?.relation === relation),
    );
  const [managed, known] = [idsBy("manager"), idsBy("colleague")];
  // A school's administrators also know students who are in no class.
  allow(
    managed !== "[]" ||
      known !== "[]" ||
      managesStudent(db, session.personId, studentId) ||
      isShownAtSchool(db, session.personId, parameters.text("org_id"), studentId),
  );
  return filtered(
    request,
    {
      condition: `item.item_id IN (SELECT item_id FROM item_person WHERE person_id = @studentId) AND (
        item.class_id IN (SELECT value FROM json_each(@managed)) AND ${SEES.manager} AND NOT ${IS_WAITING}
        OR item.class_id IN (SELECT value FROM json_each(@known)) AND ${SEES.colleague})`,
      values: {
        studentId,
        managed,
        known,
        viewerId: session.personId,
        orgId: parameters.text("org_id"),
      },
      viewerOf: find,
      managed: "item.class_id IN (SELECT value FROM json_each(@managed))",
    },
    ["class", "folder"],
  );
}

/** What all classes of a school show, for its administrators. */
export function wholeSchoolScope(db: Database, session: PersonSession, orgId: string): Scope {
  return {
    condition: `item.class_id IN (SELECT class_id FROM class WHERE org_id = @orgId AND archive_date IS NULL)
      AND item.approval_status = ${APPROVAL_STATUS.APPROVED} AND ${SEES.manager}`,
    values: { orgId, viewerId: session.personId },
    viewerOf: viewerFinder(db, session, ["manager"]),
  };
}

/** A student's own work from classes that have ended. */
export function archivedScope(request: ScopeRequest<PersonSession>): Scope {
  const { db, session } = request;
  return filtered(
    request,
    {
      condition: `item.item_id IN (SELECT item_id FROM item_person WHERE person_id = @viewerId)
        AND item.class_id IN (
          SELECT class_id FROM class_student JOIN class USING (class_id)
          WHERE person_id = @viewerId AND archive_date IS NOT NULL)
        AND ${SEES.student}`,
      values: { viewerId: session.personId, seesOwn: true, seesClassmates: false },
      viewerOf: viewerFinder(db, session, ["student"]),
    },
    ["class", "folder"],
  );
}

/** What stands on the blog of a class. */
export function blogScope(request: FilterRequest, classId: string, viewerOf: Scope["viewerOf"]): Scope {
  const scope: Scope = {
    condition: `item.class_id = @classId AND ${SEES.public}`,
    values: { classId },
    viewerOf,
  };
  return filtered(request, scope, ["student", "folder"]);
}

/**
 * The posts of a class that show a skill, or none. From the grid of skills one comes with the first and the last date, and with
 * the folders to which the grid is narrowed.
 */
export function skillScope(request: ScopeRequest<PersonSession>): Scope {
  const { parameters } = request;
  const viewer = classViewer(request);
  allow(viewer.relation === "manager");
  const { condition, values, viewerOf } = filtered(request, inClass(viewer), ["student"]);
  const skillId = parameters.text("skill_id");
  const hasSkill =
    skillId === NO_SKILL_TAGGED
      ? "item.item_id NOT IN (SELECT item_id FROM item_skill)"
      : "item.item_id IN (SELECT item_id FROM item_skill WHERE skill_id = @skillId)";
  const folders = parameters.optionalText("folders");
  const isInFolder = `item.item_id IN (
    SELECT item_id FROM item_tag WHERE tag_id IN (SELECT value FROM json_each(@folders)))`;
  return {
    condition: `${condition} AND ${hasSkill} AND ${SHOWS_SKILLS} AND ${folders ? isInFolder : "TRUE"}
      AND item.create_date >= coalesce(@start, 0) AND item.create_date <= coalesce(@end, 1e12)`,
    values: {
      ...values,
      ...(skillId !== NO_SKILL_TAGGED && { skillId }),
      ...(folders && { folders: JSON.stringify(folders.split(",")) }),
      start: parameters.number("start_timestamp"),
      end: parameters.number("end_timestamp"),
    },
    viewerOf,
  };
}

type Filter = "student" | "group" | "folder" | "class";

/** Screens name the same filters differently. */
const FILTERS: Record<Filter, { names: string[]; condition: string }> = {
  student: {
    names: ["student_id"],
    condition: "item.item_id IN (SELECT item_id FROM item_person WHERE person_id = @filteredStudent)",
  },
  group: {
    names: ["student_group_id"],
    condition: `item.item_id IN (SELECT item_id FROM item_person JOIN group_student USING (person_id)
      WHERE person_group_id = @filteredGroup)`,
  },
  folder: {
    names: ["folder_id", "tag_id"],
    condition: "item.item_id IN (SELECT item_id FROM item_tag WHERE tag_id = @filteredFolder)",
  },
  class: { names: ["class_id"], condition: "item.class_id = @filteredClass" },
};

function filtered(
  { parameters }: FilterRequest,
  scope: Scope,
  filters: Filter[] = ["student", "group", "folder"],
): Scope {
  const conditions = [scope.condition];
  const values = { ...scope.values };
  for (const filter of filters) {
    const { names, condition } = FILTERS[filter];
    const value = names.map((name) => parameters.optionalText(name)).find(Boolean);
    if (!value) continue;
    values[`filtered${filter[0]!.toUpperCase()}${filter.slice(1)}`] = value;
    const own = filter === "folder" ? teachersFolder(value) : undefined;
    conditions.push(own ? `item.${own.mark} = 1` : condition);
    if (own || filter === "group") conditions.push(scope.managed ?? "FALSE");
  }
  const condition = conditions.map((one) => `(${one})`).join(" AND ");
  return { ...scope, condition, values, whole: scope };
}

function viewersIn(db: Database, session: Session, classId: string | null, relations: Relation[]): Viewer[] {
  return viewersOf(db, session, classId).filter(({ relation }) => relations.includes(relation));
}

/** Looks each class up once. */
function viewerFinder(db: Database, session: Session, relations: Relation[]): Scope["viewerOf"] {
  const found = new Map<string | null, Viewer>();
  return ({ class_id }) => {
    let viewer = found.get(class_id);
    if (!viewer) {
      viewer = viewersIn(db, session, class_id, relations)[0]!;
      found.set(class_id, viewer);
    }
    return viewer;
  };
}
