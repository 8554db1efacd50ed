import { wholeName, type Names } from "../shared/names";

/** "Maya Lindqvist (Maya L.)": the full name, then what the class sees where it differs. */
export function getStudentNameString(student: Partial<Names> & { display_name?: string }): string {
  const { first_name = "", last_name = "", display_name = "" } = student;
  const [fullName, displayName] = [wholeName(student), display_name.trim()];
  // Older accounts have "小明 王" for 王小明.
  const isSame = [fullName, `${first_name} ${last_name}`.trim()].includes(displayName);
  if (!displayName || isSame) return fullName;
  return fullName ? `${fullName} (${displayName})` : displayName;
}
