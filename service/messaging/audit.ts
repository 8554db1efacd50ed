import { conversationsWith, mayRead, membersOf, type ConversationRow } from "../access/conversations";
import type { Values } from "../database/database";
import { secondsOf } from "../graphql/dates";
import { pageOf, type Page } from "../graphql/pages";
import { Refusal } from "../graphql/schema";
import { classRow } from "../people/rows";
import { administersSchool } from "../people/rights";
import { visibleConversation } from "./messages";
import { findPerson } from "./people";
import { orgIdsOf } from "./places";
import { presentConversation } from "./present_conversation";
import { Viewer } from "./viewer";

/** Administrators read what people of their school have written to each other, a month at most at a time. */

const LONGEST_SPAN = 31 * 24 * 3600 + 3600;

interface TimeRange {
  startTime: string;
  endTime: string;
}

interface ConversationsViewInput {
  page?: Page | null;
  auditClass?: (TimeRange & { classId: string }) | null;
  auditPerson?: (TimeRange & { personId: string; orgId: string }) | null;
  conversationId?: string | null;
}

export function viewConversations(viewer: Viewer, input: ConversationsViewInput) {
  const { db } = viewer;
  const subject = subjectOf(viewer, input);
  const from = secondsOf(subject.startTime);
  const to = secondsOf(subject.endTime);
  if (to < from || to - from > LONGEST_SPAN) {
    throw new Refusal("InvalidArgument", "Please choose at most 31 days.");
  }
  const auditor = auditorOf(viewer);
  const { rows, pageInfo } = pageOf(
    input.page,
    (cursor, limit) =>
      db.all<ConversationRow>(
        `SELECT * FROM conversation WHERE ${subject.condition}
           AND ${input.conversationId ? "conversation_id = @conversationId" : IS_OF_DAYS} AND last_updated < @before
         ORDER BY last_updated DESC LIMIT @limit`,
        {
          ...subject.values,
          from,
          to,
          limit,
          conversationId: input.conversationId,
          before: cursor === undefined ? Number.MAX_VALUE : Number(cursor),
        },
      ),
    ({ last_updated }) => last_updated,
  );
  return {
    __typename: "ConversationsViewPayload",
    description: subject.description,
    conversationsConnection: {
      pageInfo,
      conversations: rows.map((row) =>
        presentConversation(auditor, row, { from, to, classId: input.auditClass?.classId }),
      ),
    },
  };
}

/** Lists leave out all others. One that is open stays so when its days are changed, with nothing in it perhaps. */
const IS_OF_DAYS = `(create_date <= @to AND last_updated >= @from
  AND EXISTS (SELECT 1 FROM message WHERE message.conversation_id = conversation.conversation_id
    AND message.create_date BETWEEN @from AND @to))`;

function subjectOf(
  viewer: Viewer,
  { auditClass, auditPerson }: ConversationsViewInput,
): TimeRange & { description: string; condition: string; values: Values } {
  const { db, personId } = viewer;
  if (auditClass) {
    const row = classRow(db, auditClass.classId);
    if (!row || !administersSchool(db, personId, row.org_id)) throw notTheirs();
    return {
      ...auditClass,
      description: `Class Audit View for ${row.class_name}`,
      condition: IS_OF_CLASS,
      values: { classId: row.class_id },
    };
  }
  if (auditPerson) {
    const { orgId } = auditPerson;
    if (!administersSchool(db, personId, orgId)) throw notTheirs();
    const person = findPerson(viewer, auditPerson.personId);
    // Whoever isn't allowed is signed out. Somebody may just have left while the school's page was open.
    if (!person || !schoolsOf(viewer, person.person_id).includes(orgId)) {
      throw new Refusal("NotFound", "This person isn't at your school any more.");
    }
    return {
      ...auditPerson,
      description: `Audit View for ${person.display_name}`,
      condition: `conversation_id IN (${conversationsWith("@subjectId")} UNION ${NAMING_SUBJECT}) AND ${IS_OF_SCHOOL}`,
      values: { subjectId: person.person_id, orgId },
    };
  }
  throw new Refusal("InvalidArgument", "Please choose a class or a person.");
}

/** Also of whom it only lists, and who is in no class at present. */
function schoolsOf(viewer: Viewer, personId: string): string[] {
  const listing = viewer.db.column(
    `SELECT org_id FROM school_student WHERE person_id = @personId
     UNION SELECT org_id FROM connected_family JOIN org_student ON person_id = child_id
       WHERE parent_id = @personId AND archive_date IS NULL`,
    { personId },
  );
  return [...orgIdsOf(viewer.placesOf(personId)), ...listing];
}

/** What they wrote while they were in a class stays the school's to read. */
const NAMING_SUBJECT = "SELECT conversation_id FROM conversation_person WHERE person_id = @subjectId";

function notTheirs(): Refusal {
  return new Refusal("NotAllowed", "Only administrators of the school can view these messages.");
}

/** Written to the class, or among people who all belong to it. */
const IN_CLASS = `SELECT person_id FROM class_member WHERE class_id = @classId
  UNION SELECT parent_id FROM class_member JOIN family ON child_id = person_id WHERE class_id = @classId`;
const IS_OF_CLASS = `(
  conversation_id IN (SELECT conversation_id FROM conversation_class WHERE class_id = @classId)
  OR (conversation_id IN (SELECT conversation_id FROM conversation_person WHERE person_id IN (${IN_CLASS}))
    AND NOT EXISTS (SELECT 1 FROM conversation_class WHERE conversation_class.conversation_id = conversation.conversation_id)
    AND NOT EXISTS (SELECT 1 FROM conversation_person AS named
      WHERE named.conversation_id = conversation.conversation_id AND person_id NOT IN (${IN_CLASS}))))`;

/** Somebody else in it belongs to the school, too: people may teach at two. */
const IS_OF_SCHOOL = `(
  EXISTS (SELECT 1 FROM conversation_class JOIN class USING (class_id)
    WHERE conversation_class.conversation_id = conversation.conversation_id AND org_id = @orgId)
  OR EXISTS (SELECT 1 FROM conversation_person AS named
    WHERE named.conversation_id = conversation.conversation_id AND named.person_id != @subjectId AND (
      EXISTS (SELECT 1 FROM class_member JOIN class USING (class_id)
        WHERE person_id = named.person_id AND org_id = @orgId)
      OR EXISTS (SELECT 1 FROM family JOIN class_member ON person_id = child_id JOIN class USING (class_id)
        WHERE parent_id = named.person_id AND org_id = @orgId)
      OR EXISTS (SELECT 1 FROM person_role WHERE person_id = named.person_id AND scope_id = @orgId))))`;

/** Whoever else was in it has deleted their account. */
const IS_LEFT = `(
  NOT EXISTS (SELECT 1 FROM conversation_class WHERE conversation_class.conversation_id = conversation.conversation_id)
  AND NOT EXISTS (SELECT 1 FROM conversation_person AS named
    WHERE named.conversation_id = conversation.conversation_id AND named.person_id != @subjectId))`;

/**
 * Whether the viewer administers the school to which the conversation belongs. One of its people alone doesn't make it
 * the school's: what they write at another one is read there.
 */
export function mayAudit(viewer: Viewer, conversationId: string): boolean {
  const { db } = viewer;
  const schools = orgIdsOf(viewer.places, "ADMIN");
  const isOf = (orgId: string, subjectId: string) =>
    db.has(
      `SELECT 1 FROM conversation WHERE conversation_id = @conversationId AND (${IS_OF_SCHOOL} OR ${IS_LEFT})`,
      { conversationId, orgId, subjectId },
    );
  return (
    schools.length > 0 &&
    membersOf(db, conversationId).some(
      (personId) =>
        personId !== viewer.personId &&
        schoolsOf(viewer, personId).some((orgId) => schools.includes(orgId) && isOf(orgId, personId)),
    )
  );
}

export function auditorOf({ service, personId }: Viewer): Viewer {
  return new Viewer(service, personId, undefined, true);
}

/** A member, or an administrator who looks into the conversation. */
export function readerOf(viewer: Viewer, conversationId: string): Viewer {
  if (!mayRead(viewer.db, viewer.personId, conversationId) && mayAudit(viewer, conversationId)) {
    return auditorOf(viewer);
  }
  visibleConversation(viewer, conversationId);
  return viewer;
}
