/*
 * Describes the test mails staff can send, one tab for each, and turns what was typed into request
 * parameters. The constants are fields shared between tabs, and small helpers build the tabs and
 * forms from them. The screen draws its boxes from MAIL_TABS and passes a form with its current
 * values to mailParams when it is sent, so a new test mail mostly needs an entry in the table.
 */
import type { EmailTest } from "../../core/records/email_tests";
import { staffSettings } from "../staff_settings";

/**
 * A field is drawn as radio buttons if it has choices, as a tick box if it has a warning, and
 * otherwise as a text box.
 */
export interface MailField {
  /**
   * Both the key of the typed value and the name of the parameter sent, so it has to be unique
   * within a form.
   */
  name: string;
  label: string;
  /**
   * What the field holds at first. Values are strings throughout, so a tick box starts with "true"
   * or "false"; without a start the field begins empty.
   */
  start?: string;
  /** Left out when nothing was typed. */
  isOptional?: true;
  /** In place of a box to type in. */
  choices?: readonly { value: string; label: string }[];
  /** A box to tick, and what people should know who take the tick away. */
  warning?: string;
}

export interface MailForm {
  /**
   * The screen also uses it as the key of the form, so two forms of one tab need different words
   * here.
   */
  button: string;
  fields: readonly MailField[];
  /** Sent along. */
  fixed?: object;
}

interface MailTab {
  /**
   * Identifies the tab on the screen as well as naming it, so it has to be unique in MAIL_TABS.
   */
  title: string;
  test: EmailTest;
  note?: string;
  forms: readonly MailForm[];
}

/**
 * These only fill the boxes to begin with; whoever sends the mail can type something else.
 */
const { teacher, coteacher, administrator, student, parent, otherParent, waitingParent } =
  staffSettings.tests;
const { schoolClass, school, ipAddress } = staffSettings.tests;

const PERSON_ID: MailField = { name: "person_id", label: "person id:", start: teacher };
const PERSON: MailField = { name: "person_id_or_email", label: "person id or email:", start: teacher };
/**
 * Sent as person_id_or_email like any other person, just starting with a parent. PARENT below goes
 * out under parent_id_or_email, so the two can't be swapped.
 */
const PARENT_ALONE: MailField = { ...PERSON, start: parent };
const CLASS: MailField = { name: "class_id", label: "class id:", start: schoolClass };
const SCHOOL: MailField = { name: "org_id", label: "org id:", start: school };
const STUDENT: MailField = { name: "student_id_or_email", label: "student id or email:", start: student };
const PARENT: MailField = { name: "parent_id_or_email", label: "parent id or email:", start: parent };
/**
 * Has no start, so unless somebody types a teacher the parameter is left out.
 */
const ANY_TEACHER: MailField = {
  name: "teacher_id_or_email",
  label: "teacher id or email (optional):",
  isOptional: true,
};
/**
 * The order here is the order of the boxes on the screen.
 */
const CONNECTION = [CLASS, STUDENT, PARENT, ANY_TEACHER];

/**
 * For the usual tab with a single form. A tab with several forms, or with fixed parameters, is
 * written out as an object instead.
 */
const tab = (
  title: string,
  test: EmailTest,
  fields: readonly MailField[],
  { note, button = "Send Test Email" }: { note?: string; button?: string } = {},
): MailTab => ({ title, test, note, forms: [{ button, fields }] });

/**
 * Not optional, so send_test_only goes out either way, as the text "true" or "false". The warning
 * is also what makes the screen draw a tick box.
 */
const testOnly = (test: "class" | "child", warning: string): MailField => ({
  name: "send_test_only",
  start: "false",
  warning,
  label: `Send Test Emails Only (requires test ${test} id)`,
});

/**
 * Both forms send the same test and are told apart by the fixed parameter: the button "Send Test
 * Email Two" sends verification_email_type 2. The address has no start, and left blank it is sent
 * as an empty string.
 */
const verification = (email: "First" | "Second", button: "One" | "Two", type: 1 | 2): MailForm => ({
  button: `Send Test Email ${button}`,
  fields: [{ name: "email", label: `${email} Verification Email` }],
  fixed: { verification_email_type: type },
});

/**
 * The tabs appear in this order, and the first one is open when the screen starts.
 */
export const MAIL_TABS: readonly MailTab[] = [
  {
    title: "Email Verification Test",
    test: "verification",
    forms: [verification("First", "One", 1), verification("Second", "Two", 2)],
  },
  tab("Safe Delete Class", "safe_delete_class", [PERSON_ID, CLASS]),
  tab("New Coadmin", "new_coadmin", [SCHOOL, { ...PERSON_ID, label: "coadmin id:", start: administrator }]),
  tab("Remove Coadmin", "remove_coadmin", [
    SCHOOL,
    { name: "auth_user_id", label: "auth user id:", start: administrator },
    { name: "removed_user_id", label: "removed user id:", start: coteacher },
  ]),
  tab("School Import Complete", "school_import_complete", [
    SCHOOL,
    {
      name: "is_first_send",
      label: "Which mail",
      start: "true",
      choices: [
        { value: "true", label: "is first send:" },
        { value: "false", label: "NOT first send:" },
      ],
    },
  ]),
  tab(
    "Annual Class Infographic Teacher",
    "class_year_end_summary_infographic_teachers",
    [
      CLASS,
      testOnly(
        "class",
        "Careful! If this is unchecked production emails will be sent to teachers of the class",
      ),
    ],
    { button: "Send" },
  ),
  tab(
    "Annual Child Infographic Parents",
    "child_year_end_infographic_parents",
    [
      { name: "child_id", label: "child id:", start: student },
      testOnly(
        "child",
        "Careful! If this is unchecked production emails will be sent to parents of the child.",
      ),
    ],
    {
      button: "Send",
      note: "Child must have at least 15 items for this email to work. The email will go to the parents of the child.",
    },
  ),
  tab("Archive Class Parent", "archived_class_parent", [CLASS]),
  tab("Activate Org Teacher Account", "activate_org_account", [PERSON_ID]),
  tab("Transfer Teacher to Org", "teacher_transfer_into_org", [PERSON_ID]),
  tab("Teacher Welcome", "teacher_welcome", [PERSON]),
  tab("New Class", "teacher_class_welcome", [PERSON, CLASS]),
  tab("Class Parental Consent", "class_parental_consent", [PERSON, CLASS]),
  tab("Parent Welcome", "parent_welcome", [PARENT_ALONE]),
  tab("NPS Survey", "nps_survey", [PERSON]),
  tab("Satisfaction Survey", "satisfaction_survey", [PERSON]),
  tab("Parent Signup Need Approval", "parent_signup_need_approval", [PARENT_ALONE]),
  tab(
    "Add Parent to Class",
    "add_parent_to_class",
    [CLASS, STUDENT, { ...PARENT, start: otherParent }, ANY_TEACHER],
    {
      note: "This notification goes to all the OTHER parents of the student EXCLUDING the parent entered here.",
    },
  ),
  tab("Parent Needs Approval", "parent_needs_approval", [{ ...PERSON, start: waitingParent }]),
  tab("Parent Connection Approved", "parent_connection_approved", CONNECTION),
  tab("Org Archived", "org_archived", [SCHOOL]),
  tab("Org Archived to Teacher", "org_teacher_org_archived", [SCHOOL, PERSON]),
  tab("Parent Access Enabled", "parent_access_enabled", CONNECTION),
  tab("Password Updated", "password_updated", [
    PERSON,
    { name: "admin_id_or_email", label: "admin id or email (optional):", isOptional: true },
  ]),
  tab("Student Password Changed", "student_password_changed", [
    CLASS,
    { name: "teacher_id_or_email", label: "teacher id or email:", start: teacher },
    STUDENT,
  ]),
  tab("Login From New IP Notification", "login_from_new_ip_notification", [
    PERSON,
    { name: "new_login_ip_address", label: "IP Address:", start: ipAddress },
    { name: "new_login_timestamp", label: "Timestamp:", start: "May 21, 2021 12:00PM PST" },
  ]),
  tab("Inactive Account Notification", "inactive_account_notification", [PERSON]),
];

/** What a form sends of what stands in its boxes. */
export function mailParams({ fields, fixed }: MailForm, values: Record<string, string>): object {
  // flatMap lets a field vanish by returning an empty list. With "a" in a required box and "  " in
  // an optional one, a single pair for the first is left.
  const typed = fields.flatMap(({ name, isOptional }) => {
    const value = values[name] ?? "";
    // Required values are passed on untouched, blanks and spaces included, so their parameter is
    // there even when nobody typed anything.
    if (!isOptional) return [[name, value]];
    return value.trim() ? [[name, value.trim()]] : [];
  });
  // Typed values are spread last, so a field with the same name as a fixed parameter would replace
  // it.
  return { ...fixed, ...Object.fromEntries(typed) };
}
