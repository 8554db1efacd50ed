import { Fragment, type ReactNode } from "react";
import { t } from "../../strings";

/** "class.123" without its kind: "123". */
export function getSlicedId(id: string): string {
  return id.slice(id.indexOf(".") + 1);
}

interface NamedPerson {
  first_name?: string;
  last_name?: string;
  display_name?: string;
}

export function generateTeacherNameList(
  ids: string[],
  teachers: Partial<Record<string, NamedPerson>>,
): string[] {
  return ids.flatMap((id) => {
    const teacher = teachers[id];
    if (!teacher) return [];
    const { first_name, last_name, display_name = "" } = teacher;
    return first_name && last_name ? `${first_name} ${last_name}` : display_name;
  });
}

export function generateClassNameList(
  ids: string[],
  classes: Partial<Record<string, { class_name: string }>>,
): string[] {
  return ids.flatMap((id) => classes[id]?.class_name ?? []);
}

/** The names for a small window beside a list that is cut. */
export function setupTextListPopover(names: string[]): ReactNode {
  return names.map((name, index) => (
    // eslint-disable-next-line react/no-array-index-key -- two students may have the same name
    <Fragment key={index}>
      {index > 0 && ", "}
      <span style={{ color: "var(--textSecondary)" }}>{name}</span>
    </Fragment>
  ));
}

/** "All students in Room 12", or the first names of those who are tagged. */
export function getTaggedStudentNameString(
  taggedIds: string[],
  students: { person_id: string; display_name: string }[],
  className?: string,
): string {
  const tagged = students.filter(({ person_id }) => taggedIds.includes(person_id));
  if (students.length && tagged.length === students.length) {
    return className ? t("promptFeed:allStudentsInClass", { className }) : t("promptFeed:allStudents");
  }
  return t("common:truncatedList", { list: tagged.map(({ display_name }) => display_name), max: 5 });
}
