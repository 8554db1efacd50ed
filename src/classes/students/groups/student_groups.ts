/*
 * Keeps the state of the dialog for student groups: the list, the icons, the name typed for a new
 * group, and the edits to the group that is open. Opening a group fills the record, its look and
 * its members together, and has to come before anything that reads them. Edits stay here until
 * they are saved. Adding, saving and deleting all post through one method, which also notes the
 * change for the class's data.
 */
import { observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { get, post } from "../../../core/api/request";
import type { RecordList } from "../../../core/records/account";
import type { GroupIcon } from "../../../core/records/class_students";
import type { StudentGroup } from "../../../core/records/class_info";
import { EditedRecord } from "../../../core/store/edited_record";
import { Loaded } from "../../../core/store/loaded";
import { changedIds } from "../../../core/utils/changes";
import { ask, tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { t } from "../../../strings";
import { refreshScreenAfter } from "../../screen_refresh";

type Page = "groupList" | "groupInfo" | "editGroupIcon";

type Look = Pick<StudentGroup, "name" | "icon_id" | "icon_url">;

/** Sets of students, to assign activities to and to narrow the journal by. */
export class StudentGroups extends PagedModel<Page> {
  readonly groups = new Loaded(() => classDataManager.getStudentGroups(this.classId), { whenNeeded: true });
  readonly icons = new Loaded(
    async () => (await get<RecordList<GroupIcon>>("/api/class/student_group/icons")).objects,
    { whenNeeded: true },
  );
  @observable accessor newName = "";
  /** The one that was opened last, as it was then. */
  #group!: StudentGroup;
  @observableRef accessor look!: EditedRecord<Look>;
  readonly members = observable.set<string>();

  constructor(
    dialog: OpenDialog<unknown>,
    private readonly classId: string,
  ) {
    super(dialog, "groupList");
    refreshScreenAfter(dialog);
  }

  get classInfo() {
    return classDataManager.get(this.classId);
  }

  override get holdsWork(): boolean {
    // The list has to be dealt with first, because no group need have been opened yet and the
    // lines below read one. On the other pages a changed look or changed members count. If a and b
    // were in the group and a and c are ticked now, one came and one went, so there is work to
    // lose.
    if (this.page === "groupList") return this.newName.trim() !== "";
    const { added, removed } = changedIds(this.#group.person_ids.objects, this.members);
    return this.look.holdsWork || added.length + removed.length > 0;
  }

  leaveGroup = async (): Promise<void> => {
    if (await this.mayDropPage()) this.backToList();
  };

  /**
   * Doesn't ask about unsaved edits, as leaveGroup does: after a save or a deletion there are none
   * left to keep. The groups are loaded again so that the list shows what has changed.
   */
  backToList = (): void => {
    this.returnTo("groupList");
    void this.groups.load();
  };

  type(name: string): void {
    this.newName = name;
  }

  openGroup(group: StudentGroup): void {
    const { name, icon_id, icon_url, person_ids } = group;
    this.#group = group;
    // Both change in one action, so that no observer sees the name of one group with the members
    // of another.
    runInAction(() => {
      this.look = new EditedRecord<Look>({ name, icon_id, icon_url });
      this.members.replace(person_ids.objects);
    });
    this.open("groupInfo");
  }

  /**
   * Changes the edits only; the service hears of the icon when the group is saved.
   */
  chooseIcon({ icon_id, icon_url }: GroupIcon): void {
    this.look.change({ icon_id, icon_url });
    this.returnTo("groupInfo");
  }

  addGroup = async (): Promise<void> => {
    if (!this.newName.trim()) {
      void tell({ message: "Please enter a name for the new group!" });
      return;
    }
    // Without a group_id, unlike in saveGroup, the same path makes a new group. The reply brings
    // it, and it is opened at once so that students can be ticked.
    const reply = await this.#change<{ group: StudentGroup }>("edit", { name: this.newName });
    // The typed name stays in the field, ready for another try.
    if (!reply) return;
    this.newName = "";
    this.openGroup(reply.group);
  };

  saveGroup = async (): Promise<void> => {
    // Both states are sent. If a and b were members on opening and a and c are ticked, student_ids
    // is "a,c" and former_student_ids is "a,b", which shows that b was taken out here and c put
    // in.
    const { stored, edited } = this.look;
    const { person_group_id: group_id, person_ids } = this.#group;
    const { name, icon_id: icon } = edited;
    if (!name.trim()) {
      void tell({ message: t("manageStudentGroups:noNameError") });
      return;
    }
    // What a co-teacher has changed meanwhile stays.
    const params = {
      ...{ group_id, name, icon, student_ids: [...this.members].join(",") },
      former_name: stored.name,
      former_icon: stored.icon_id,
      former_student_ids: person_ids.objects.join(","),
    };
    if (await this.#change("edit", params)) this.backToList();
  };

  deleteGroup = async (): Promise<void> => {
    const isSure = await ask({
      title: t("manageStudentGroups:deleteGroupAlert.title"),
      message: t("manageStudentGroups:deleteGroupAlert.message"),
      ok: t("manageStudentGroups:deleteGroupAlert.buttonText"),
      tone: "DANGER",
    });
    if (isSure && (await this.#change("delete", { group_id: this.#group.person_group_id })))
      this.backToList();
  };

  /**
   * Callers take an undefined reply as not done, and then stay on their page with everything that
   * was entered.
   */
  async #change<Reply>(deed: "edit" | "delete", params: object): Promise<Reply | undefined> {
    const path = `/api/class/student_group/${deed}`;
    const request = () => post<Reply>(path, { ...params, class_id: this.classId });
    const reply = await this.once(() => orTell(request()));
    // Also after a failure: what was read meanwhile may be either.
    classDataManager.noteGroupsChange();
    return reply;
  }
}
