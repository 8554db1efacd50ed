export type StudentChoice = "all" | "random" | "chosen";

interface Student {
  person_id: string;
}

/** By chance about four in five answer, and one at least. */
export function chosenStudents(
  students: readonly Student[],
  choice: StudentChoice,
  ticked: readonly string[],
  random = Math.random,
): string[] {
  const ids = students.map(({ person_id }) => person_id);
  if (choice === "all") return ids;
  if (choice === "chosen") return ids.filter((id) => ticked.includes(id));
  const drawn = ids.filter(() => random() > 0.2);
  return drawn.length ? drawn : ids.slice(0, 1);
}
