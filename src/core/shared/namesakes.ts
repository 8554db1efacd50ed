import { wholeName, type Names } from "./names";

interface Named extends Partial<Names> {
  display_name: string;
}

/** Lists write "Zoë" and "Anne-Marie" in their own ways. Signs for vowels count, as in Hindi nothing else parts Ram and Rama. */
const { compare } = new Intl.Collator("en", { sensitivity: "base", ignorePunctuation: true });

/** The surest first: in Vietnamese, Hương and Hường are two children, who may both be in the class. */
const SIGNS: ((student: Named, name: string) => boolean)[] = [
  (student, name) => wholeName(student) === name,
  (student, name) => compare(wholeName(student), name) === 0,
  (student, name) => compare(student.display_name, name) === 0,
];

/**
 * For each whole name of a list, who of a class has it. Each student stands for one, as two children may be called Emma.
 * Whoever's whole name it is goes before those who are only called so.
 */
export function findNamesakes<Student extends Named>(
  names: readonly string[],
  students: readonly Student[],
): (Student | undefined)[] {
  const found: (Student | undefined)[] = names.map(() => undefined);
  const others = new Set(students);
  for (const isNamed of SIGNS) {
    for (const [place, name] of names.entries()) {
      if (found[place]) continue;
      const student = [...others].find((other) => isNamed(other, name));
      if (!student) continue;
      found[place] = student;
      others.delete(student);
    }
  }
  return found;
}
