/*
 * Lets a user pick the students a post belongs to and saves the difference from the earlier
 * choice. start() loads the class, and the groups unless the user is a student, then fills the
 * ticks from the post. submitNewTags() compares these with the noted original, limited to students
 * of the class. After a save it reports the change, and calls onLeftFeed if the student whose
 * journal is open was removed.
 */
import { observable, observableRef, runInAction } from "mobx";
import { afterWarning } from "../../console/alerts/after_warning";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import type { ClassInfo, StudentGroup } from "../../core/records/class_info";
import { changedIds, type ChangedIds } from "../../core/utils/changes";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { movePost } from "../records/change_post";
import type { Post } from "../records/posts";

const PATH = "/api/item/update_person_tags";

/** Chooses whose work a post is. */
export class ManageTaggedStudentsController {
  /** Nothing until the class has come. */
  @observableRef accessor classInfo: Partial<ClassInfo> | null = null;
  @observableRef accessor studentGroups: readonly StudentGroup[] = [];
  readonly taggedStudents = observable.set<string>();
  /** Whose it was when the choice began: whom colleagues have tagged since stays. */
  #original: string[] = [];
  readonly saving = new OneAtATime();

  constructor(
    private readonly item: Post,
    private readonly onLeftFeed: (() => void) | undefined,
    private readonly dialog: OpenDialog,
  ) {}

  get #isStudent(): boolean {
    return accountStore.currentRole === "student";
  }

  /** Students can't give their work away: nothing would bring it back to them. */
  get keptStudentId(): string | undefined {
    // For other roles this is undefined, so no student is held fast.
    return (this.#isStudent && accountStore.personId) || undefined;
  }

  async start(): Promise<void> {
    const { class_id = "", people_tags } = this.item;
    classDataManager.renew(class_id);
    // Both requests run side by side. Missing groups become an empty list further down, but
    // without the class there is nobody to choose from, so the dialog is dismissed.
    const [classInfo, groups] = await Promise.all([
      orTell(classDataManager.load(class_id)),
      this.#isStudent ? [] : orTell(classDataManager.getStudentGroups(class_id)),
    ]);
    if (!classInfo) {
      this.dialog.dismiss();
      return;
    }
    this.#original = people_tags.objects.map(({ person_id }) => person_id);
    // A single action, so that observers don't see the class before its ticks are set.
    runInAction(() => {
      this.taggedStudents.replace(this.#original);
      this.classInfo = classInfo;
      this.studentGroups = groups ?? [];
    });
  }

  submitNewTags = async (): Promise<void> => {
    const { classInfo, dialog, taggedStudents } = this;
    // Who has left the class isn't in the list, and stays tagged.
    const students = new Set(classInfo?.students?.objects.map(({ person_id }) => person_id));
    // Both sides go through the same filter. If the post had a, b and x, x has left the class, and
    // a, c and x are ticked now, then a, b is compared with a, c: c is added, b is removed and x
    // is not mentioned.
    const listed = (ids: string[]) => ids.filter((id) => students.has(id));
    const { added, removed } = changedIds(listed(this.#original), listed([...taggedStudents]));
    if (!added.length && !removed.length) {
      dialog.close();
      return;
    }
    const fields = fieldsOf({ added, removed });
    // The lists are worked out beforehand, so check_warnings is all that afterWarning can vary
    // between one sending and another.
    const request = () =>
      afterWarning((check_warnings) => movePost(this.item, PATH, { ...fields, check_warnings }));
    if (!(await this.saving.run(() => orTell(request())))) return;
    classDataManager.noteStudentsChange();
    // With no student in the route shownStudent() gives an empty text, which matches no student's
    // id, so the callback stays silent.
    if (removed.includes(shownStudent())) this.onLeftFeed?.();
    dialog.close();
  };
}

const fieldsOf = ({ added, removed }: ChangedIds) => ({
  tagged_person_id_list: added.join(","),
  remove_tagged_person_id_list: removed.join(","),
  user_id: accountStore.personId,
});

/** To whom the journal on show is narrowed. */
function shownStudent(): string {
  // A studentId in the route wins; otherwise studentOrGroupId is used, which may be the id of a
  // group. With neither, or with no route at all, the result is empty.
  const { studentOrGroupId, studentId = studentOrGroupId } = router.current?.params ?? {};
  return studentId ?? "";
}
