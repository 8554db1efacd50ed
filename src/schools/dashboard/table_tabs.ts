import { classTab } from "./class_tab";
import { familyTab } from "./family_tab";
import { skillTab } from "./skill_tab";
import { studentTab } from "./student_tab";
import type { TableTab } from "./table_tab";
import { teacherTab } from "./teacher_tab";
import type { TableView } from "./views";

/** The dashboard hands each only rows that it has loaded itself. */
export const tableTabs = {
  classList: classTab,
  teachers: teacherTab,
  studentList: studentTab,
  families: familyTab,
  skills: skillTab,
} as unknown as Record<TableView, TableTab<unknown> | undefined>;
