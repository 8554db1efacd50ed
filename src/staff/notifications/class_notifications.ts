/*
 * Puts the notifications of two teachers, two students and their families side by side for one
 * class. Looking up a class fills the teacher and student slots from its lists, and filling a
 * student in turn looks up the parents and fills the family slot. Each slot loads its
 * notifications using the count and class held by the tab. Both kinds of lookup can overlap, so
 * answers that a newer one has overtaken are dropped.
 */
import { observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { get } from "../../core/api/request";
import type { ClassInfo } from "../../core/records/class_info";
import type {
  NotificationList,
  NotifiedRole,
  PersonInfo,
  StaffNotification,
} from "../../core/records/staff_notifications";
import { Loaded } from "../../core/store/loaded";
import { LatestOnly } from "../../core/utils/latest_only";
import { staffSettings } from "../staff_settings";

type Person = Pick<PersonInfo, "person_id" | "display_name">;

/** Somebody of the class, and what they were told. */
export class Slot {
  @observableRef accessor person: Person | undefined;
  @observableRef accessor notifications: Loaded<readonly StaffNotification[]> | undefined;
  /** Whom one can choose. */
  @observableRef accessor people: readonly Person[] = [];
  readonly #fills = new LatestOnly();

  constructor(
    private readonly tab: ClassNotifications,
    readonly title: string,
    readonly role: NotifiedRole,
    /** Of a student. */
    readonly family?: Slot,
  ) {}

  /** Without a person it is emptied, and so is their family's. */
  fill = async (person: Person | undefined): Promise<void> => {
    // Begun even when there is no person, so that emptying a slot also outdates an answer still on
    // its way.
    const isLatest = this.#fills.start();
    this.person = person;
    // Has to follow the assignment above, since load reads the person from the slot.
    this.load();
    const { family } = this;
    if (!family) return;
    // The family is emptied before the request, so the parents of the previous student don't stand
    // beside the new one meanwhile.
    family.people = [];
    void family.fill(undefined);
    if (!person) return;
    const { person_id } = person;
    const info = await orTell(get<PersonInfo>("/api/admin/util/get_person_info", { person_id }));
    if (!info || !isLatest()) return;
    family.people = info.parents.objects;
    // The first parent is chosen to begin with. A student without parents gives undefined here,
    // which leaves the family slot empty.
    void family.fill(family.people[0]);
  };

  load = (): void => {
    const { person, role, tab } = this;
    // Read at the moment of loading, so a changed count has no effect until the slot loads again.
    // For a parent the class is left out.
    const params = {
      count: tab.count,
      user_id: person?.person_id,
      user_role: role,
      class_id: role === "parent" ? undefined : tab.found?.class_id,
    };
    const ask = () => get<NotificationList>("/api/admin/class_notifications", params);
    // A new Loaded each time replaces the earlier list; without a person there is none and nothing
    // is asked for.
    this.notifications = person && new Loaded(async () => (await ask()).notifications);
  };
}

/** Compares what two teachers, two students and their families were told. */
export class ClassNotifications {
  @observable accessor count = "5";
  @observable accessor isLoading = false;
  @observableRef accessor found: ClassInfo | undefined;
  readonly suggested = staffSettings.tests.schoolClass;
  /**
   * A row's position is also its place in the class lists: A starts with the first teacher and
   * student, B with the second. The family is made first because the student's slot needs it.
   */
  readonly rows = ["A", "B"].map((letter) => {
    const family = new Slot(this, `Parent ${letter}`, "parent");
    return {
      teacher: new Slot(this, `Teacher ${letter}`, "teacher"),
      student: new Slot(this, `Student ${letter}`, "student", family),
      family,
    };
  });
  readonly #lookUps = new LatestOnly();

  lookUp = async (class_id: string): Promise<void> => {
    const isLatest = this.#lookUps.start();
    // Empties the slots at once, which also outdates parent lookups still running for the previous
    // class.
    this.#show(undefined);
    this.isLoading = true;
    const found = await orTell(get<ClassInfo>("/api/class/info_v2", { class_id }));
    // Stands before isLoading is reset, so an overtaken lookup can't end the loading state of the
    // newer one.
    if (!isLatest()) return;
    this.isLoading = false;
    this.#show(found);
  };

  #show(found: ClassInfo | undefined): void {
    const [teachers, students] = [found?.teachers.objects ?? [], found?.students.objects ?? []];
    runInAction(() => {
      // Set before the slots are filled, because their load takes the class id from it.
      this.found = found;
      for (const [place, { teacher, student }] of this.rows.entries()) {
        teacher.people = teachers;
        student.people = students;
        // In a class with one teacher, place 1 gives undefined and the slot of row B is emptied.
        void teacher.fill(teachers[place]);
        void student.fill(students[place]);
      }
    });
  }

  /** Of everybody who is chosen. */
  refresh = (): void => {
    // Calls load and not fill, so the people chosen by hand stay and the parents aren't looked up
    // again.
    for (const { teacher, student, family } of this.rows) {
      for (const slot of [teacher, student, family]) slot.load();
    }
  };
}
