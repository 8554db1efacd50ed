import { STUDENT_SEPARATOR } from "../../../src/core/records/class_students";
import { readName, wholeName, type Names } from "../../../src/core/shared/names";
import { newId } from "../../ids";
import { differentIcons } from "../../people/icons";
import type { Service } from "../../service";

interface NewStudent extends Names {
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
  const icons = differentIcons([]);
  const people = students.map((student) => ({
    ...student,
    photo: icons.next().value,
    person_id: newId("person"),
    display_name: wholeName(student),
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

/** Each is read when it is its turn, as there may be far too many. */
export function* namesIn(text: string): Generator<Names> {
  for (const name of text.split(STUDENT_SEPARATOR)) if (name.trim()) yield readName(name);
}
