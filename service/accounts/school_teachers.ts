/*
 * Lets a school's administrator change a teacher's account or take the teacher out of the school.
 * Both requests start with schoolTeacher, which settles that the administrator and the teacher
 * belong to the school named in the request. Changes then pass through the same saving code that
 * people use for their own settings, with extra conditions for the email address and for roster
 * ids. Removal is done by takeTeacherOut in one transaction, and removeTeacher turns the rows it
 * returns into summaries.
 */
import type { AccountInfo } from "../../src/core/records/account_settings";
import type { RemovedTeacher } from "../../src/core/records/school_people";
import type { ApiRequest } from "../http/api";
import { changeOutsideIds } from "../console/roster_ids";
import type { Database } from "../database/database";
import { allow, type PersonSession } from "../rights";
import { removeTeacherOf } from "../school/membership";
import { list, personRow, presentClassSummary, taughtSchools, type ClassRow } from "../school/presenters";
import { administersDistrict, administersSchool, isStaff } from "../school/rights";
import { confirmPassword } from "./passwords";
import type { Service } from "../service";
import { changePersonSettings } from "./person_settings";
import { changeEmail } from "./email_address";
import { presentAccount, saveSettings } from "./settings";
import { accountSettingsPermissions } from "./settings_permissions";

/**
 * In seconds: 28 days are 2,419,200.
 */
const MONTH = 28 * 24 * 3600;

/** What administrators change in the account of a teacher at their school. */
export async function updateTeacherSettings(request: ApiRequest<PersonSession>): Promise<AccountInfo> {
  const { service, db, parameters, session } = request;
  const teacherId = schoolTeacher(request);
  const email = parameters.optionalText("email");
  // An absent or empty address skips this block and leaves the old one. Rights and password are
  // checked before anything is written, so a refusal here changes nothing in the account.
  if (email) {
    allow(hasRightsOf(db, session.personId, teacherId));
    // Whoever has the address can get into the account, so an administrator with a password confirms with it.
    if (personRow(db, session.personId)!.password_hash) {
      await confirmPassword(service, session.personId, parameters.optionalText("admin_password"));
    }
    changeEmail(service, teacherId, email);
  }
  // Permissions are read after the address has been dealt with, because email_notifications is
  // editable only for somebody who has one.
  saveSettings(service, teacherId, parameters, accountSettingsPermissions(db, teacherId));
  changePersonSettings(db, teacherId, { push_notification_enabled: parameters.optionalFlag("push_enabled") });
  // Ids are touched only on request: a non-empty clever_ids replaces them, remove_clever_ids
  // without it passes on no ids, and with neither the provider is skipped.
  if (isStaff(db, session.personId)) {
    for (const provider of ["clever", "classlink"] as const) {
      const ids = parameters.optionalText(`${provider}_ids`);
      if (ids || parameters.flag(`remove_${provider}_ids`)) changeOutsideIds(db, teacherId, provider, ids);
    }
  }
  return presentAccount(service, teacherId);
}

export function removeTeacher(request: ApiRequest<PersonSession>): RemovedTeacher {
  const { service, db, parameters, session } = request;
  const [orgId, teacherId] = [parameters.text("org_id"), schoolTeacher(request)];
  // The orphans are a subset of the classes, so a class without a remaining teacher appears in
  // both lists of the answer, with its count of recent items in the second.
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

/** The classes stay with the school. Where nobody is left to teach, the administrator takes over. */
export function takeTeacherOut(
  service: Service,
  { orgId, teacherId, adminId }: Record<"orgId" | "teacherId" | "adminId", string>,
): { classes: ClassRow[]; orphans: ClassRow[] } {
  const { db } = service;
  return db.transaction(() => {
    // Read before any removal, since the query depends on memberships that haven't ended. Archived
    // classes are included.
    const classes = db.all<ClassRow>(
      `SELECT class.* FROM class_member JOIN class USING (class_id)
       WHERE person_id = @teacherId AND role = 'teacher' AND leave_date IS NULL AND org_id = @orgId`,
      { teacherId, orgId },
    );
    // The filter also does the work: removeTeacherOf runs once for each class, and its result
    // tells whether the class counts as an orphan.
    const orphans = classes.filter((row) => removeTeacherOf(service, row, teacherId, adminId));
    // Only the role at this school goes; teacher roles at other schools stay.
    db.run(
      "DELETE FROM person_role WHERE person_id = @teacherId AND role = 'teacher' AND scope_id = @orgId",
      {
        teacherId,
        orgId,
      },
    );
    // They stay a teacher, only not of this school.
    db.put("person_role", { person_id: teacherId, role: "teacher" });
    return { classes, orphans };
  });
}

/** Some teachers also administer other schools, or a whole district: their accounts must not bring that along. */
export function hasRightsOf(db: Database, adminId: string, personId: string): boolean {
  // AND binds before OR, so admin and support count with any scope, but org_admin and
  // district_admin only with one that is filled in.
  const rights = db.all<{ role: string; scope_id: string }>(
    `SELECT role, scope_id FROM person_role WHERE person_id = @personId
     AND (role IN ('admin', 'support') OR role IN ('org_admin', 'district_admin') AND scope_id != '')`,
    { personId },
  );
  // Each right must be matched by the administrator's own. A teacher who also runs school B can be
  // changed only by somebody who administers B, and one with a support role only by staff. Without
  // any such rights the list is empty and the answer is true.
  return rights.every(({ role, scope_id }) => {
    if (role === "org_admin") return administersSchool(db, adminId, scope_id);
    return role === "district_admin" ? administersDistrict(db, adminId, scope_id) : isStaff(db, adminId);
  });
}

function schoolTeacher({ db, parameters, session }: ApiRequest<PersonSession>): string {
  const [orgId, teacherId] = [parameters.text("org_id"), parameters.text("teacher_id")];
  allow(administersSchool(db, session.personId, orgId));
  // Administering the named school isn't enough: without this check, an administrator of school A
  // could name a teacher who works only at school B.
  allow(taughtSchools(db, teacherId).some((school) => school.org_id === orgId));
  return teacherId;
}
