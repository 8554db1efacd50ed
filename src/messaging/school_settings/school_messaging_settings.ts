/*
 * Holds the choices for messaging as one constant table and turns it into sections with translated
 * labels. The table names texts by their keys; schoolMessagingSettingsSections looks these up at
 * each call and, for districts, puts one more option before those of each row. What comes out
 * pairs each label with the value it stands for, and each row with the setting that it changes.
 */
import { t, type TextKey } from "../../strings";

/** Whom each role may start conversations with, as schools decide it, and districts for their schools. */
export const MessagingSetting = {
  AdminsCanMessage: "admins_can_msg_enum",
  FamiliesCanMessage: "families_can_msg_enum",
  StudentsCanMessage: "students_can_msg_enum",
  TeachersCanMessageFamilies: "teachers_can_msg_families_enum",
  TeachersCanMessageStudents: "teachers_can_msg_students_enum",
  TeachersCanMessageTeachersAdmins: "teachers_can_msg_teachers_admins_enum",
} as const;
export type MessagingSetting = (typeof MessagingSetting)[keyof typeof MessagingSetting];

export type MessagingSettingValue =
  | "CLASS_STUDENTS"
  | "ALL_STUDENTS"
  | "CLASS_FAMILIES"
  | "ALL_FAMILIES"
  | "CLASS_TEACHERS"
  | "ALL_TEACHERS_ADMINS"
  | "ALL_FAMILIES_TEACHERS_ADMINS"
  | "ALL"
  | "NONE"
  | "SCHOOLS_DECIDE";

/**
 * Partial, so a setting may be absent, and whoever reads it must allow for undefined.
 */
export type MessageChoiceValues = Partial<Record<MessagingSetting, MessagingSettingValue>>;

interface MessagingSettingRow {
  settingType: MessagingSetting;
  title: string;
  options: { label: string; value: MessagingSettingValue }[];
}

export interface MessagingSettingSection {
  sectionLabel: string;
  rows: MessagingSettingRow[];
}

/**
 * The text keys of this namespace without their prefix: "schoolMessagingSettings:noneOption"
 * becomes "noneOption". A key in the table that has no such text is therefore a type error.
 */
type Name = TextKey extends infer Key
  ? Key extends `schoolMessagingSettings:${infer N}`
    ? N
    : never
  : never;
/**
 * A tuple by position: the setting, its title, then any number of pairs of label and value. The
 * function below takes it apart in this order.
 */
type Row = [MessagingSetting, title: Name, ...options: [label: Name, MessagingSettingValue][]];

/**
 * Sections, rows and options are shown in the order in which they stand here. SCHOOLS_DECIDE is
 * not among them, as it is added for districts only.
 */
const SECTIONS: [label: Name, ...rows: Row[]][] = [
  [
    "studentsSectionHeader",
    [
      MessagingSetting.StudentsCanMessage,
      "canCreateConversationsWith",
      ["teachersInTheirClassesOption", "CLASS_TEACHERS"],
      ["anyTeacherOrAdminOption", "ALL_TEACHERS_ADMINS"],
      ["noneOption", "NONE"],
    ],
  ],
  [
    "familiesSectionHeader",
    [
      MessagingSetting.FamiliesCanMessage,
      "canCreateConversationsWith",
      ["teachersInTheirChildsClassOption", "CLASS_TEACHERS"],
      ["anyTeacherOrAdminOption", "ALL_TEACHERS_ADMINS"],
      ["noneOption", "NONE"],
    ],
  ],
  [
    "teachersSectionHeader",
    [
      MessagingSetting.TeachersCanMessageStudents,
      "canCreateConversationsWithStudents",
      ["inTheirClassesOption", "CLASS_STUDENTS"],
      ["inTheSchoolOption", "ALL_STUDENTS"],
      ["notAtAllOption", "NONE"],
    ],
    [
      MessagingSetting.TeachersCanMessageFamilies,
      "canCreateConversationWithFamilies",
      ["inTheirClassesOption", "CLASS_FAMILIES"],
      ["inTheSchoolOption", "ALL_FAMILIES"],
      ["notAtAllOption", "NONE"],
    ],
    [
      MessagingSetting.TeachersCanMessageTeachersAdmins,
      "canCreateConversationsWithTeachersAdmins",
      ["inTheirClassesOption", "CLASS_TEACHERS"],
      ["inTheSchoolOption", "ALL_TEACHERS_ADMINS"],
      ["notAtAllOption", "NONE"],
    ],
  ],
  [
    "adminsSectionHeader",
    [
      MessagingSetting.AdminsCanMessage,
      "canCreateConversationsWith",
      ["allTeachersAndAdminOption", "ALL_TEACHERS_ADMINS"],
      ["familyMemberTeacherOrAdminOption", "ALL_FAMILIES_TEACHERS_ADMINS"],
      ["studentFamilyMemberTeacherOrAdminOption", "ALL"],
      ["noneOption", "NONE"],
    ],
  ],
];

/**
 * Texts are looked up when the sections are built and not when the module loads, as the namespaces
 * may not be loaded by then.
 */
const text = (name: Name) => t(`schoolMessagingSettings:${name}`);

/** As the settings of a school or a district show them. Districts may leave each choice to their schools. */
export function schoolMessagingSettingsSections({
  isDistrictDashboard = false,
} = {}): MessagingSettingSection[] {
  // Row[2] is the type of one option. For schools the list is empty, and spreading it adds
  // nothing; either way the options go into a new array and the shared table stays as it is.
  const first: Row[2][] = isDistrictDashboard ? [["letSchoolsDecideOption", "SCHOOLS_DECIDE"]] : [];
  return SECTIONS.map(([label, ...rows]) => ({
    sectionLabel: text(label),
    rows: rows.map(([settingType, title, ...options]) => ({
      settingType,
      title: text(title),
      options: [...first, ...options].map(([name, value]) => ({ label: text(name), value })),
    })),
  }));
}
