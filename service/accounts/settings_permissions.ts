import type { AccountSettingsPermissions } from "../../src/core/records/dashboard";
import type { Database } from "../database/database";
import { isAwaited } from "../people/awaited";
import { rolesOf } from "../people/roles";
import { personRow } from "../people/rows";
import { requiresEmailCode } from "./two_factor";

/** What of their account a person may change. Rostered people keep the names and the address of the roster. */
export function accountSettingsPermissions(db: Database, personId: string): AccountSettingsPermissions {
  const person = personRow(db, personId)!;
  const roles = rolesOf(db, personId);
  const isAdult = roles.some((role) => role !== "student");
  const isTeacher = roles.includes("teacher");
  const isParent = roles.includes("parent");
  const hasPassword = person.password_hash !== null;
  const isRostered = person.account_type !== null;
  const editableFor = (right: boolean) => (right ? "editable" : "hidden");
  const name = isAdult && !isRostered ? "editable" : "readonly";
  const teachesNow = db.has(
    `SELECT 1 FROM class_teacher JOIN class USING (class_id)
     WHERE person_id = @personId AND archive_date IS NULL`,
    { personId },
  );
  return {
    display_name: name,
    first_name: name,
    last_name: name,
    email: !person.email ? "hidden" : hasPassword && !isRostered ? "editable" : "readonly",
    password: editableFor(hasPassword),
    phone: editableFor(isAdult),
    icon: isAdult ? "editable" : "readonly",
    theme: editableFor(isParent || teachesNow),
    school_record: editableFor(isTeacher),
    email_notifications: editableFor(Boolean(person.email)),
    push_notifications: "editable",
    sms_notifications: editableFor(isAdult),
    product_updates: editableFor(isAdult),
    parent_notification_settings: editableFor(isParent),
    manage_archived_classes: editableFor(isTeacher),
    app_two_factor_authentication: editableFor(hasPassword),
    email_two_factor_authentication: !hasPassword
      ? "hidden"
      : requiresEmailCode(db, personId)
        ? "readonly"
        : "editable",
    archive_download: editableFor(isParent || roles.includes("student")),
    teacher_archive_download: editableFor(isTeacher),
  };
}

/** What of it the administrators of a teacher's school may change. Messages about the teacher's own children aren't theirs. */
export function managedTeacherPermissions(db: Database, teacherId: string): AccountSettingsPermissions {
  const own = accountSettingsPermissions(db, teacherId);
  const { first_name, last_name, display_name, icon } = own;
  // Nobody else could put right what was mistyped when they were added.
  const email = isAwaited(db, teacherId) ? "editable" : own.email;
  const { email_notifications, push_notifications, sms_notifications, product_updates } = own;
  const hasChildren = db.has("SELECT 1 FROM connected_family WHERE parent_id = @teacherId", { teacherId });
  return {
    ...allHidden(own),
    ...{ first_name, last_name, display_name, icon, email },
    ...{ email_notifications, push_notifications, product_updates },
    ...(!hasChildren && { sms_notifications }),
  };
}

/** What those of a child's school see of it. A family member changes it themselves. */
export function managedFamilyPermissions(db: Database, parentId: string): AccountSettingsPermissions {
  const own = accountSettingsPermissions(db, parentId);
  return {
    ...allHidden(own),
    first_name: "readonly",
    last_name: "readonly",
    phone: "readonly",
    email: own.email === "hidden" ? "hidden" : "readonly",
  };
}

/** For others than the owner, who see and change only what is named for them. */
function allHidden(own: AccountSettingsPermissions): AccountSettingsPermissions {
  const hidden = Object.keys(own).map((setting) => [setting, "hidden"] as const);
  return Object.fromEntries(hidden) as AccountSettingsPermissions;
}
