/** A made-up roster service. It always shares the same, with the faults that real rosters have. */

export interface SharedPerson {
  id: string;
  firstName: string;
  lastName: string;
  email?: string;
}

interface SharedStudent extends SharedPerson {
  /** The school's own. */
  number: string;
  family?: SharedPerson;
}

export interface SharedClass {
  id: string;
  name: string;
  teacher?: SharedPerson;
  students: SharedStudent[];
}

export interface SharedSchool {
  id: string;
  /** Empty where somebody forgot it. */
  name: string;
  administrator: SharedPerson;
  teachers: SharedPerson[];
  students: SharedStudent[];
  classes: SharedClass[];
}

const FIRST_NAMES = (
  "Abel Bruna Cyrus Delia Emeka Freya Gustav Halima Ivo Jolanda Kofi Liv Marek Nia Oskar Petra Quentin Ronja " +
  "Samir Tilda Umar Vera Wim Xenia Yara Zoltan"
).split(" ");
const LAST_NAMES = (
  "Abara Bergmann Costa Dahl Eriksen Fontaine Goldberg Haddad Ibarra Jansen Kaplan Lorenz Moreau Novak Osei " +
  "Pereira Quint Rossi Silva"
).split(" ");
const CLASS_SIZE = 8;

/** Where each kind begins in the lists of names. They have no common length, so nobody at a school has a namesake. */
const FIRST_PLACES = { student: 0, teacher: 60, administrator: 80, family: 90 };

export function makeSchool(id: string, name: string, size: number, seed: number): SharedSchool {
  const person = (kind: keyof typeof FIRST_PLACES, place: number): SharedPerson => {
    const index = seed + FIRST_PLACES[kind] + place;
    const firstName = FIRST_NAMES[index % FIRST_NAMES.length]!;
    const lastName = LAST_NAMES[index % LAST_NAMES.length]!;
    const email = `${firstName}.${lastName}@${id}.test`.toLowerCase();
    return { id: `${id}-${kind}-${place + 1}`, firstName, lastName, email };
  };
  const teachers = Array.from({ length: Math.ceil(size / CLASS_SIZE) }, (_, place) =>
    person("teacher", place),
  );
  const students = Array.from({ length: size }, (_, place) => ({
    ...person("student", place),
    number: `${seed}-${100 + place}`,
    // Every other one shares somebody of their family.
    family: place % 2 ? undefined : person("family", place),
  }));
  const classes = teachers.map((teacher, place) => ({
    id: `${id}-class-${place + 1}`,
    name: `${teacher.lastName}, Grade ${place + 1}`,
    teacher,
    students: students.slice(place * CLASS_SIZE, (place + 1) * CLASS_SIZE),
  }));
  return { id, name, administrator: person("administrator", 0), teachers, students, classes };
}

const alderCreek = makeSchool("alder-creek", "Alder Creek Elementary", 24, 20);
// An address that somebody else at Kivora has, a number that is given three times, and a class that nobody teaches.
alderCreek.teachers[1]!.email = "coteacher@kivora.test";
for (const place of [3, 5]) alderCreek.students[place]!.number = alderCreek.students[2]!.number;
alderCreek.classes.push({ id: "alder-creek-class-choir", name: "Choir", students: alderCreek.students });

export const SHARED_SCHOOLS: readonly SharedSchool[] = [
  alderCreek,
  makeSchool("birch-hill", "Birch Hill Academy", 40, 110),
  makeSchool("cedar-point", "Cedar Point School", 16, 170),
  // Last year it shared more than twice as many students.
  makeSchool("fern-valley", "Fern Valley School", 16, 80),
  makeSchool("maple-grove", "Maple Grove Elementary", 16, 230),
  // New to Kivora: the next sync of the whole district brings it.
  makeSchool("orchard-street", "Orchard Street School", 8, 290),
  makeSchool("unnamed", "", 0, 350),
];
