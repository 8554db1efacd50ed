import { GRADE_LEVELS } from "../../console/constants/grades";

/** Words first, then the numbers by their size, "other" at the end. */
export function sortStringArrayByIntValue(texts: string[]): string[] {
  const numbers = texts.map((text) => parseInt(text, 10)).filter((number) => !Number.isNaN(number));
  const words = texts.filter((text) => Number.isNaN(parseInt(text, 10)) && text !== "other");
  const last = texts.includes("other") ? ["other"] : [];
  return [...words, ...numbers.sort((one, other) => one - other).map(String), ...last];
}

/** "Grades K-2, Grade 5, Other". The grades come in their order. */
export function convertGradeLevelsArrayToDisplayString(grades: string[]): string {
  if (grades.length === GRADE_LEVELS.length) return "All";
  const place = (grade: string) => (GRADE_LEVELS as readonly string[]).indexOf(grade);
  const runs: string[][] = [];
  for (const grade of grades) {
    const run = runs.at(-1);
    const isNext = grade !== "other" && run && place(grade) === place(run.at(-1)!) + 1;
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
