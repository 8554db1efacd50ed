import type { Database } from "../database/database";
import type { GraphqlContext } from "../graphql/schema";
import { classSettings } from "../school/class_settings";
import { photoUrl } from "../school/icons";
import type { PersonRow } from "../school/presenters";
import {
  administersSchoolOfPerson,
  isFamilyOf,
  isStudentOf,
  isTeacherOf,
  managesStudent,
} from "../school/rights";
import { conversationsOf, presentConversation } from "./conversations";

export function presentPerson({ service, db, session }: GraphqlContext, row: PersonRow) {
  const { person_id } = row;
  const context = { service, db, session };
  // Whose parent or child somebody is, is told only to those who may look both of them up.
  const people = (sql: string) =>
    db
      .all<PersonRow>(sql, { person_id })
      .filter((person) => mayLookUp(context, person.person_id))
      .map((person) => presentPerson(context, person));
  return {
    id: person_id,
    displayName: row.display_name,
    profilePhotoUrl: photoUrl(service, row.photo),
    parents: () =>
      people(
        "SELECT person.* FROM family JOIN person ON person_id = parent_id WHERE child_id = @person_id AND approved = 1",
      ),
    children: () =>
      people(
        "SELECT person.* FROM family JOIN person ON person_id = child_id WHERE parent_id = @person_id AND approved = 1",
      ),
    canMessageUserForType: () => messageTypes(db, session.personId, person_id),
    // Other people's conversations are none of one's business.
    conversationsConnection: () => ({
      edges: (session.personId === person_id ? conversationsOf(db, person_id) : []).map((conversation) => ({
        __typename: "ConversationRecipientEdge",
        conversationId: conversation.conversation_id,
        conversation: presentConversation(context, conversation),
      })),
    }),
  };
}

/** People may be looked up by those who teach or administer them, by their family, and by people of their classes. */
export function mayLookUp({ db, session }: GraphqlContext, personId: string): boolean {
  const mine = session.personId;
  return (
    mine === personId ||
    isFamilyOf(db, mine, personId) ||
    isFamilyOf(db, personId, mine ?? "") ||
    managesStudent(db, mine, personId) ||
    administersSchoolOfPerson(db, mine, personId) ||
    messageTypes(db, mine, personId).length > 0 ||
    // The devices of a class show its students and teachers, not the families of others.
    (session.kind === "class" &&
      (isStudentOf(db, personId, session.classId) || isTeacherOf(db, personId, session.classId)))
  );
}

interface SharedClass {
  my_role: "teacher" | "student" | "family";
  their_role: "teacher" | "student" | "family";
  settings: string;
}

const ROLES_IN_CLASSES = `
  SELECT class_id, person_id, role FROM class_member WHERE leave_date IS NULL
  UNION SELECT class_id, parent_id, 'family' FROM family
    JOIN class_member ON person_id = child_id AND role = 'student' AND leave_date IS NULL WHERE approved = 1`;

/** Teachers write to everybody in their classes; students and families write to the teachers. */
function messageTypes(db: Database, senderId: string | undefined, receiverId: string): string[] {
  if (!senderId || senderId === receiverId) return [];
  const shared = db.all<SharedClass>(
    `SELECT mine.role AS my_role, theirs.role AS their_role, settings
     FROM (SELECT * FROM (${ROLES_IN_CLASSES}) WHERE person_id = @senderId) AS mine
     JOIN (SELECT * FROM (${ROLES_IN_CLASSES}) WHERE person_id = @receiverId) AS theirs USING (class_id)
     JOIN class USING (class_id) WHERE archive_date IS NULL`,
    { senderId, receiverId },
  );
  if (shared.some(({ my_role }) => my_role === "teacher")) return ["CONVERSATION", "ANNOUNCEMENT"];
  const mayWrite = shared.some(
    ({ my_role, their_role, settings }) =>
      their_role === "teacher" &&
      (my_role === "student" || classSettings(settings).families_can_msg_enum === "CLASS_TEACHERS"),
  );
  return mayWrite ? ["CONVERSATION"] : [];
}
