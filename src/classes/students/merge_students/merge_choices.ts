import { observable, runInAction } from "mobx";
import type { SchoolStudent } from "../../../core/records/class_students";

/** Which of the two students, by their place. */
export type Place = 0 | 1;
export type Pair = readonly [SchoolStudent, SchoolStudent];

export const CHOICES = {
  display_name: "Display Name",
  profile_photo_url: "Profile Photo",
  email: "Email",
  org_person_id: "Student ID",
} as const;
export type Choice = keyof typeof CHOICES;

/** What the merged student keeps, where the two differ. */
export class MergeChoices {
  readonly chosen: Record<Choice, Place>;

  constructor(readonly students: Pair) {
    const [first] = students;
    const placeOf = (name: Choice): Place => (first[name] ? 0 : 1);
    this.chosen = observable({
      display_name: placeOf("display_name"),
      profile_photo_url: placeOf("profile_photo_url"),
      email: placeOf("email"),
      org_person_id: placeOf("org_person_id"),
    });
  }

  /** Somebody has it. */
  isShown = (name: Choice): boolean => this.students.some((student) => student[name]);

  /** Both have it. */
  isOpen = (name: Choice): boolean => this.students.every((student) => student[name]);

  choose = (name: Choice, place: Place): void => runInAction(() => void (this.chosen[name] = place));

  valueOf = (name: Choice): string | undefined => this.#from(name)[name];

  #from(name: Choice): SchoolStudent {
    return this.students[this.chosen[name]];
  }

  /** Names belong together, and so do a picture and its id. */
  get params() {
    const { first_name, last_name, display_name } = this.#from("display_name");
    return {
      student_id_1: this.students[0].person_id,
      student_id_2: this.students[1].person_id,
      first_name,
      last_name,
      display_name,
      profile_photo: this.#from("profile_photo_url").profile_photo_id,
      email: this.valueOf("email"),
      student_org_id: this.valueOf("org_person_id"),
    };
  }
}

/** Archived classes, too. */
export function classesOf({ attends, archived_attends }: SchoolStudent) {
  return [...attends.objects, ...(archived_attends?.objects ?? [])].map(({ class_id, name }) => ({
    id: class_id,
    name,
  }));
}

export function familyOf({ parents }: SchoolStudent) {
  return (parents?.objects ?? []).map(({ person_id, display_name }) => ({
    // Some have been invited and have no account yet.
    id: person_id ?? display_name,
    name: display_name,
  }));
}

/** Each once, the first student's before the second's. */
export function union<Item extends { id: string }>(lists: readonly (readonly Item[])[]): Item[] {
  return [...new Map(lists.flat().map((item) => [item.id, item])).values()];
}
