import type { RecordList } from "../../src/core/records/account";
import type { ClassFolder, ClassInfo, StudentGroup, StudentRecord } from "../../src/core/records/school";
import type { ApiRequest } from "../http/api";
import { invalidSession } from "../http/errors";
import { newId } from "../ids";
import { allow, type PersonSession, type Session } from "../rights";
import { findClassCode } from "../school/class_codes";
import { photoUrl } from "../school/icons";
import { list, presentClass, presentStudents } from "../school/presenters";
import { managedClass, requestedClass, visibleClass } from "../school/requested_class";
import { managesClass, seesClass } from "../school/rights";

/** For everybody who belongs to the class, and for outsiders who hold its sign-up link. */
export function classInfo({ service, db, parameters, session }: ApiRequest): ClassInfo {
  const row = requestedClass({ db, parameters });
  const signupToken = parameters.optionalText("class_signup_token");
  const isInvited =
    signupToken !== undefined && findClassCode(service, signupToken, ["signup"])?.class_id === row.class_id;
  if (!isInvited) {
    if (!session) throw invalidSession();
    allow(seesClass(db, session, row.class_id));
  }
  return presentClass(service, row, session);
}

export function classStudents({ service, db, parameters, session }: ApiRequest<Session>): {
  students: RecordList<StudentRecord>;
} {
  const { class_id } = visibleClass({ db, parameters, session });
  return { students: list(presentStudents(service, class_id, managesClass(db, session.personId, class_id))) };
}

export function studentGroups({ service, db, parameters, session }: ApiRequest<Session>): {
  groups: RecordList<StudentGroup>;
} {
  const { class_id } = visibleClass({ db, parameters, session });
  const groups = db.all<{ person_group_id: string; name: string; icon: string | null }>(
    "SELECT person_group_id, name, icon FROM student_group WHERE class_id = @class_id ORDER BY name",
    { class_id },
  );
  return {
    groups: list(
      groups.map(({ person_group_id, name, icon }) => ({
        person_group_id,
        name,
        icon_id: icon ?? undefined,
        icon_url: photoUrl(service, icon),
        person_ids: list(
          db
            .all<{ person_id: string }>(
              "SELECT person_id FROM student_group_member WHERE person_group_id = @person_group_id",
              { person_group_id },
            )
            .map(({ person_id }) => person_id),
        ),
      })),
    ),
  };
}

export function addFolder({ db, service, parameters, session }: ApiRequest<PersonSession>): {
  tag: ClassFolder;
} {
  const { class_id } = managedClass({ db, parameters, session });
  const tag = {
    tag_id: newId("tag"),
    tag_name: parameters.text("tag_name").slice(0, 200),
    tag_color: (parameters.optionalText("tag_color_value") ?? "#396FBF").slice(0, 40),
  };
  db.put("class_tag", { ...tag, class_id, create_date: service.now() });
  return { tag: { ...tag, count: 0 } };
}
