import { STUDENT_SEPARATOR } from "../../../src/core/records/class_students";
import { newId } from "../../ids";
import { randomIcon } from "../../people/icons";
import type { Service } from "../../service";

interface NewStudent {
  first_name: string;
  last_name: string;
  email?: string;
  password_hash?: string;
  org_person_id?: string;
}

/** Somebody who belongs to no class and no school yet. */
export function newStudent(service: Service, student: NewStudent): string {
  return newStudents(service, [student])[0]!;
}

/** In one go, as a teacher may bring twenty courses. */
export function newStudents({ db, now }: Service, students: NewStudent[]): string[] {
  const people = students.map((student) => ({
    ...student,
    person_id: newId("person"),
    display_name: `${student.first_name} ${student.last_name}`.trim(),
    photo: randomIcon(),
  }));
  const columns = [
    ...["person_id", "display_name", "first_name", "last_name"],
    ...["photo", "email", "password_hash", "org_person_id"],
  ];
  db.run(
    `INSERT INTO person (${columns.join(", ")}, create_date)
     SELECT ${columns.map((column) => `value ->> '${column}'`).join(", ")}, @now FROM json_each(@people)`,
    { people: JSON.stringify(people), now: now() },
  );
  return people.map(({ person_id }) => person_id);
}

/** The names of a class as a teacher typed or pasted them. Each is read when it is its turn, as there may be far too many. */
export function* namesIn(text: string): Generator<string> {
  for (const name of text.split(STUDENT_SEPARATOR)) {
    const tidy = tidyName(name);
    if (tidy) yield tidy;
  }
}

export function tidyName(name: string): string {
  return name.trim().replace(/\s+/g, " ").slice(0, 200);
}

/** Whoever types a class list writes whole names. The first word stands for the child on screens with less room. */
export function nameParts(name: string): Pick<NewStudent, "first_name" | "last_name"> {
  const [first_name = "", ...others] = name.split(" ");
  return { first_name, last_name: others.join(" ") };
}
