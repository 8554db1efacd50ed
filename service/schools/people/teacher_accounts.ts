import type { AccountInfo } from "../../../src/core/records/account_settings";
import type { RemovedTeacher, TeacherRemoval } from "../../../src/core/records/school_people";
import type { ApiRequest } from "../../http/api";
import { HAS_GIVEN } from "../../people/given";
import { changeOutsideIds } from "../../people/roster_ids";
import { gone, ServiceError } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { removeTeacherOf } from "../../people/membership";
import { presentClassSummary } from "../../people/present_class";
import { list } from "../../http/record_list";
import { personRow, type ClassRow } from "../../people/rows";
import { administersSchool, isStaff, mayReplaceAddress, teachesAtSchool } from "../../people/rights";
import { confirmPassword } from "../../accounts/passwords";
import { isListed } from "../../people/listed_teachers";
import type { Service } from "../../service";
import { noteDeed } from "../../core/deeds";
import { refuseToHandOver } from "../../people/hand_over";
import { changePersonSettings } from "../../people/person_settings";
import { changeEmail } from "../../accounts/email_address";
import { presentManagedTeacher } from "../../accounts/present_settings";
import { saveSettings } from "../../accounts/settings";
import { managedTeacherPermissions } from "../../accounts/settings_permissions";

const MONTH = 28 * 24 * 3600;

/** What administrators change in the account of a teacher at their school. */
export async function updateTeacherSettings(request: ApiRequest<PersonSession>): Promise<AccountInfo> {
  const { service, db, parameters, session } = request;
  const teacherId = schoolTeacher(request);
  // Who only helps in a class there, as somebody has invited them, keeps their account to themselves.
  allow(isListed(db, parameters.text("org_id"), teacherId));
  const email = parameters.optionalText("email");
  if (email) {
    if (!mayReplaceAddress(db, session.personId, teacherId)) {
      throw new ServiceError(
        403,
        "This teacher's address can't be changed here.",
        "Their account also opens what you don't administer. They change it themselves in their settings.",
      );
    }
    // Whoever has the address can get into the account, so an administrator with a password confirms with it.
    if (personRow(db, session.personId)!.password_hash) {
      await confirmPassword(service, session.personId, parameters.optionalText("admin_password"));
    }
  }
  db.transaction(() => {
    saveSettings(service, teacherId, parameters, managedTeacherPermissions(db, teacherId));
    changePersonSettings(db, teacherId, {
      push_notification_enabled: parameters.optionalFlag("push_enabled"),
    });
    if (isStaff(db, session.personId)) changeRosterIds(request, teacherId);
    // It sends mails, so nothing may be refused after it.
    if (email) changeEmail(service, teacherId, email);
  });
  return presentManagedTeacher(service, teacherId, session.personId);
}

/** Before somebody decides it: a colleague may have changed their classes since. */
export function describeRemoval(request: ApiRequest<PersonSession>): TeacherRemoval {
  const { service, db, parameters } = request;
  const [orgId, teacherId] = [parameters.text("org_id"), schoolTeacher(request)];
  return {
    class_count: db.count(
      `SELECT count(*) FROM class_teacher JOIN class USING (class_id)
       WHERE person_id = @teacherId AND org_id = @orgId AND archive_date IS NULL`,
      { teacherId, orgId },
    ),
    classes_in_need: classesInNeed(service, orgId, teacherId),
  };
}

export function removeTeacher(request: ApiRequest<PersonSession>): RemovedTeacher {
  const { service, db, parameters, session } = request;
  const [orgId, teacherId] = [parameters.text("org_id"), schoolTeacher(request)];
  const { classes, orphans } = takeTeacherOut(service, { orgId, teacherId, adminId: session.personId });
  const since = service.now() - MONTH;
  return {
    classes: list(classes.map((row) => presentClassSummary(service, row))),
    admin_classes: orphans.map((row) => ({
      ...presentClassSummary(service, row),
      recent_item_count: db.count(
        "SELECT count(*) FROM item WHERE class_id = @class_id AND is_listed = 1 AND create_date >= @since",
        { class_id: row.class_id, since },
      ),
    })),
  };
}

function changeRosterIds(request: ApiRequest<PersonSession>, teacherId: string): void {
  const { db, parameters } = request;
  for (const provider of ["clever", "classlink"] as const) {
    const ids = parameters.optionalText(`${provider}_ids`);
    if (!ids && !parameters.flag(`remove_${provider}_ids`)) continue;
    refuseToHandOver(request, teacherId);
    changeOutsideIds(db, teacherId, provider, ids);
    noteDeed(request, teacherId, `${provider} ids changed`);
  }
}

/** Those that need new codes once the school has let a teacher go. What its administrators have given out is its own. */
export function classesInNeed({ db, now }: Service, orgId: string, teacherId: string): string[] {
  if (administersSchool(db, teacherId, orgId)) return [];
  return db.column(
    `SELECT class_name FROM class_teacher JOIN class USING (class_id)
     WHERE person_id = @teacherId AND org_id = @orgId AND archive_date IS NULL AND ${HAS_GIVEN}
     ORDER BY counted(folded(class_name))`,
    { teacherId, orgId, now: now() },
  );
}

/** The classes stay with the school. Where nobody is left to teach, the administrator takes over: `orphans` go on. */
export function takeTeacherOut(
  service: Service,
  { orgId, teacherId, adminId }: { orgId: string; teacherId: string; adminId?: string },
): { classes: ClassRow[]; orphans: ClassRow[] } {
  const { db } = service;
  return db.transaction(() => {
    const classes = db.all<ClassRow>(
      `SELECT class.* FROM class_teacher JOIN class USING (class_id)
       WHERE person_id = @teacherId AND org_id = @orgId`,
      { teacherId, orgId },
    );
    const takeOut = (row: ClassRow) => removeTeacherOf(service, row, teacherId, adminId);
    const isEnded = ({ archive_date }: ClassRow) => archive_date !== null;
    // They leave those as one of the school: by what they have given there, children come in who are with colleagues now.
    for (const row of classes.filter(isEnded)) takeOut(row);
    db.remove("person_role", { person_id: teacherId, role: "teacher", scope_id: orgId });
    const orphans = classes.filter((row) => !isEnded(row) && takeOut(row));
    // It would be offered to them again at once.
    db.run(
      `UPDATE person SET school_record_id = NULL WHERE person_id = @teacherId
         AND school_record_id IN (SELECT school_record_id FROM school_record WHERE org_id = @orgId)`,
      { teacherId, orgId },
    );
    return { classes, orphans };
  });
}

function schoolTeacher({ db, parameters, session }: ApiRequest<PersonSession>): string {
  const [orgId, teacherId] = [parameters.text("org_id"), parameters.text("teacher_id")];
  allow(administersSchool(db, session.personId, orgId));
  // Colleagues may still have them in their list.
  if (!teachesAtSchool(db, teacherId, orgId)) {
    throw gone("This teacher isn't at your school.", "A colleague may have removed them.");
  }
  return teacherId;
}
