/*
 * Lists the settings that a school can decide, as data: the key, the label, the options and what
 * goes with a change. Two lists cover newer and older schools and share option sets such as
 * ON_OR_OFF. An option's value is always a string, even for on and off or a number of stars, so
 * whoever stores or compares a choice has to reckon with "true" and not true.
 */
import type { FeatureFlagKey } from "../../core/flags/feature_flags";
import type { SchoolDefaults } from "../../core/records/school";
import type { SelectOption } from "../../design/core/select";

/** Stands for what the school doesn't decide. */
export const UNDECIDED = "let_teachers_decide";

type Options = readonly SelectOption<string>[];

/**
 * Turns short pairs into what a select takes: ["3", "3 Stars"] becomes { value: "3", label: "3
 * Stars" }. The order of the pairs is the order of the options.
 */
const options = (...entries: [value: string, label: string][]): Options =>
  entries.map(([value, label]) => ({ value, label }));

const TEACHERS_DECIDE: [string, string] = [UNDECIDED, "Let Teachers Decide"];
const ON_OR_OFF = options(TEACHERS_DECIDE, ["false", "Disabled"], ["true", "Enabled"]);
const STARS = options(
  TEACHERS_DECIDE,
  ["3", "3 Stars"],
  ["4", "4 Stars"],
  ["5", "5 Stars"],
  ["6", "6 Stars"],
);
/**
 * A value joins the roles with commas and no spaces, and each entry adds one role to the entry
 * before it. The choices that use these put their own unrestricted option in front.
 */
const ROLES: [string, string][] = [
  ["org_admin", "Admins"],
  ["org_admin,teacher", "Admins and Teachers"],
  ["org_admin,teacher,student", "Admins, Teachers, and Students"],
];

export interface SchoolChoice {
  /**
   * SCHOOL_CHOICES narrows this to the keys of SchoolDefaults, so a misspelt key fails to compile
   * there. In OLDER_CHOICES any string passes, so a typo goes unnoticed by the compiler.
   */
  key: string;
  text: string;
  /**
   * Where there is a warning, the order carries meaning: the first option has to be the harmless
   * one. For single sign-on that is "Disabled", so "Admins" and the wider groups bring the
   * warning.
   */
  options: Options;
  /** Without it the school hasn't got the setting. */
  flag?: FeatureFlagKey;
  /** Told to whoever chooses anything but the first. */
  warning?: string;
  /** With it students are signed out, as devices keep what they saw until then. */
  signsOut?: boolean;
}

/** What a school decides for its classes and accounts. */
export const SCHOOL_CHOICES: readonly (SchoolChoice & { key: keyof SchoolDefaults })[] = [
  {
    key: "approved_items_visible_to_class",
    options: ON_OR_OFF,
    text: "Students can see each other’s work",
    signsOut: true,
  },
  { key: "student_likes_enabled", text: "Students can like", options: ON_OR_OFF },
  { key: "student_comments_enabled", text: "Students can comment", options: ON_OR_OFF },
  { key: "parent_access_enabled", text: "Family access", options: ON_OR_OFF },
  { key: "parent_sharing_enabled", text: "Families can share posts", options: ON_OR_OFF },
  {
    key: "rating_scale",
    text: "Skills rating scale",
    options: STARS,
    flag: "show-rating-scale-class-setting",
  },
  { key: "summary_skill_enabled", text: "Enable Rating for quick assessment", options: ON_OR_OFF },
  {
    key: "auth_email_2fa_required_roles",
    text: "Require Multi-Factor Authentication for Email Sign-On",
    options: options([UNDECIDED, "Let Users Decide"], ...ROLES),
    flag: "email-2-fa-required-org-setting",
    warning:
      "If users at your school are not able to receive email from Kivora, they will not be able to sign in to their accounts.",
  },
  {
    key: "sso_required_roles",
    text: "Require Single Sign On for Users with Email Address",
    options: options(["", "Disabled"], ...ROLES),
    flag: "sso-required-org-setting",
    warning:
      "If your school does not use Google, Clever or Classlink SSO, users will not be able to sign in to their accounts.",
  },
];

/** The same for schools that haven't got those yet. */
export const OLDER_CHOICES: readonly SchoolChoice[] = [
  {
    key: "student_sign_in_mode",
    text: "Student Sign In Mode",
    options: options(
      TEACHERS_DECIDE,
      ["class_code", "Class Code - Shared Devices"],
      ["class_code_single_student", "Class Code - 1:1 Devices"],
      ["google", "Email / Google"],
    ),
    signsOut: true,
  },
  {
    key: "approved_items_visible_to_class",
    options: ON_OR_OFF,
    text: "Students can see other students work",
    signsOut: true,
  },
  { key: "student_likes_enabled", text: "Student Likes", options: ON_OR_OFF },
  { key: "student_comments_enabled", text: "Student Comments", options: ON_OR_OFF },
  { key: "student_editing_enabled", text: "Student Editing", options: ON_OR_OFF },
  { key: "parent_access_enabled", text: "Parent Access", options: ON_OR_OFF },
  { key: "parent_sharing_enabled", text: "Parent Sharing", options: ON_OR_OFF },
];
