import type {
  ClassFolder,
  ClassInfo,
  ClassSettings,
  StudentGroup,
  StudentRecord,
} from "../../src/core/records/school";
import type { RecordList } from "../../src/core/records/account";
import { holdFile, mayUseFile } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { invalidSession, ServiceError } from "../http/errors";
import { allow, type PersonSession, type Session } from "../rights";
import { findClassCode } from "../school/class_codes";
import { changedClassSettings, type ClassLook } from "../school/class_settings";
import { ICONS, photoIn, photoUrl } from "../school/icons";
import { classRow, list, presentClass, presentStudents } from "../school/presenters";
import { managedClass, requestedClass, visibleClass } from "../school/requested_class";
import { managesClass, seesClass } from "../school/rights";
import { THEMES } from "../school/themes";
import { newId } from "../ids";
import type { Service } from "../service";
import { changeOutsideIds } from "./roster_ids";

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

/** One setting at a time; the reply is the whole class and, for the pickers, what they chose. */
export function editClass({ service, db, parameters, session }: ApiRequest<PersonSession>) {
  const row = managedClass({ db, parameters, session });
  const { class_id } = row;
  const changes: Partial<ClassSettings & ClassLook> = changedClassSettings(parameters);
  const icon = parameters.optionalText("icon_id");
  if (icon) {
    changes.icon = photoIn(icon);
    const isTheirs =
      changes.icon && (ICONS.includes(changes.icon) || mayUseFile(db, session, changes.icon, class_id));
    if (!isTheirs) throw new ServiceError(400, "This picture can't be used.");
    holdFile(db, changes.icon!);
  }
  const themeId = parameters.optionalText("theme_id");
  if (themeId) {
    if (!THEMES.some(({ theme_id }) => theme_id === themeId))
      throw new ServiceError(404, "There is no such theme.");
    changes.theme_id = themeId;
  }
  if (parameters.has("class_name")) {
    const name = parameters.text("class_name").trim().slice(0, 200);
    if (!name) throw new ServiceError(400, "Please enter a name.");
    db.run("UPDATE class SET class_name = @name WHERE class_id = @class_id", { class_id, name });
  }
  db.run("UPDATE class SET settings = json_patch(settings, @changes) WHERE class_id = @class_id", {
    class_id,
    changes: JSON.stringify(changes),
  });
  if (changes.sample_student_enabled !== undefined) {
    showSampleStudent(service, class_id, changes.sample_student_enabled);
  }
  const changed = presentClass(service, classRow(db, class_id)!, session);
  return { class: changed, theme: changed.theme, icon_id: changed.icon_id, icon_url: changed.icon_url };
}

/** A made-up student, to try things out before the class has any. Their work stays when they leave. */
function showSampleStudent({ db, now }: Service, classId: string, isShown: boolean): void {
  const present = db.get<{ person_id: string }>(
    "SELECT person_id FROM class_member JOIN person USING (person_id) WHERE class_id = @classId AND is_sample",
    { classId },
  );
  const person_id = present?.person_id ?? newId("person");
  if (isShown && !present) {
    db.put("person", {
      person_id,
      display_name: "Sample Student",
      is_sample: true,
      photo: "leaf",
      create_date: now(),
    });
    db.put("class_member", { class_id: classId, person_id, role: "student", join_date: now() });
  }
  db.run(
    "UPDATE class_member SET leave_date = @leaveDate WHERE class_id = @classId AND person_id = @person_id",
    {
      classId,
      person_id,
      leaveDate: isShown ? null : now(),
    },
  );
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

export function editClassOutsideIds({ service, db, parameters, session }: ApiRequest<PersonSession>) {
  const { class_id } = managedClass({ db, parameters, session });
  const provider = parameters.text("integration_type");
  changeOutsideIds(db, class_id, provider, parameters.optionalText("third_party_ids"));
  const { clever_ids, classlink_ids } = presentClass(service, classRow(db, class_id)!, session);
  return { class: { class_id, clever_ids, classlink_ids } };
}
