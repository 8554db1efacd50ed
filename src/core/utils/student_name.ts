interface StudentNames {
  first_name?: string;
  last_name?: string;
  display_name?: string;
}

/** "Maya Lindqvist (Maya L.)": the full name, then what the class sees where it differs. */
export function getStudentNameString(student: StudentNames): string {
  const fullName = `${student.first_name ?? ""} ${student.last_name ?? ""}`.trim();
  const displayName = (student.display_name ?? "").trim();
  if (!displayName || fullName === displayName) return fullName;
  return fullName ? `${fullName} (${displayName})` : displayName;
}
