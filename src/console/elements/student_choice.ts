/*
 * Turns presses on rows of one or more person ids into changes of a shared set, and sums them up
 * for the logs. The set comes from the caller and is changed in place. Whether a row is checked is
 * worked out from it and not stored, so groups that overlap stay in step.
 */
import { runInAction, type ObservableSet } from "mobx";
import { router } from "../router/console_router";
import { loggingService } from "../../core/logging/logging_service";
import type { StudentGroup } from "../../core/records/class_info";

/** In the order in which the logs list them. */
const USES = [
  "uncheckedGroup",
  "checkedGroup",
  "uncheckedAll",
  "checkedAll",
  "uncheckedIndividualStudent",
  "checkedIndividualStudent",
];

export type ChoiceKind = "Group" | "All" | "IndividualStudent";

/** The ticks of a list of students, where one tick may stand for several. */
export class StudentChoice {
  readonly #used = new Set<string>();

  constructor(private readonly tagged: ObservableSet<string>) {}

  isChecked(people: readonly string[]): boolean {
    // True for an empty list as well, so a group without members would count as checked.
    return people.every((id) => this.tagged.has(id));
  }

  toggle(people: readonly string[], kind: ChoiceKind): void {
    // Settled once for the whole row, before the set changes. With one of two members tagged this
    // is false, so the press adds the other; the next press removes both.
    const isChecked = this.isChecked(people);
    this.#used.add(`${isChecked ? "unchecked" : "checked"}${kind}`);
    runInAction(() => {
      for (const id of people) {
        if (isChecked) this.tagged.delete(id);
        else this.tagged.add(id);
      }
    });
  }

  /** Tells the logs how people choose. */
  report(students: readonly string[], groups: readonly StudentGroup[]): void {
    if (!groups.length) return;
    const isAllTagged = this.isChecked(students);
    const checked = groups.filter(({ person_ids }) => this.isChecked(person_ids.objects));
    const members = new Set(checked.flatMap(({ person_ids }) => person_ids.objects));
    // With a, b and c tagged and a single group of a and b, `only_groups_checked` is false, since
    // c belongs to no checked group.
    loggingService.info("tagged_students_list stats", {
      path: router.current?.pattern,
      is_all_tagged: isAllTagged,
      num_groups_checked: isAllTagged ? 0 : checked.length,
      only_groups_checked:
        !isAllTagged && checked.length > 0 && [...this.tagged].every((id) => members.has(id)),
      actions_taken: USES.filter((use) => this.#used.has(use)),
    });
  }
}
