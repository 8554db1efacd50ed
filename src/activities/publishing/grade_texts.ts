/*
 * Turns chosen grades into short words: it sorts them by their place in GRADE_LEVELS, gathers
 * neighbours into runs and names each run. K, 1, 2, 5 and "other" become [K, 1, 2], [5] and
 * [other]. No grades give an empty text.
 */
import { GRADE_LEVELS } from "../../console/constants/grades";

const placeOf = (grade: string) => (GRADE_LEVELS as readonly string[]).indexOf(grade);

/** "Grades K-2, Grade 5, Other". */
export function describeGrades(grades: readonly string[]): string {
  if (grades.length === GRADE_LEVELS.length) return "All";
  const runs: string[][] = [];
  for (const grade of grades.toSorted((one, other) => placeOf(one) - placeOf(other))) {
    const run = runs.at(-1);
    // "other" is no grade that could end a range, so it starts a run even right after 12.
    const isNext = grade !== "other" && run && placeOf(grade) === placeOf(run.at(-1)!) + 1;
    if (isNext) run.push(grade);
    else runs.push([grade]);
  }
  return runs.map(nameOfRun).join(", ");
}

function nameOfRun(run: string[]): string {
  const [first, last] = [run[0]!, run.at(-1)!];
  if (run.length > 1) return `Grades ${first}-${last}`;
  return first === "other" ? "Other" : `Grade ${first}`;
}
