import { action, observable, observableRef, runInAction, type ObservableSet } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { get, post } from "../../../core/api/request";
import type { RecordList } from "../../../core/records/account";
import type { GroupIcon } from "../../../core/records/class_students";
import type { StudentGroup } from "../../../core/records/school";
import { Loaded } from "../../../core/store/loaded";
import { NamedChanges } from "../../../core/utils/named_changes";
import { ask, tell } from "../../../design/dialogs/ask";
import { askToLeave } from "../../../design/dialogs/ask_to_leave";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { t } from "../../../strings";
import { refreshScreenAfter } from "../../screen_refresh";

type Page = "groupList" | "groupInfo" | "editGroupIcon";

/** What becomes of a group when it is saved. */
interface GroupDraft {
  /** As it was opened. */
  readonly group: StudentGroup;
  name: string;
  icon: Pick<GroupIcon, "icon_id" | "icon_url"> | undefined;
  readonly members: ObservableSet<string>;
  readonly changes: NamedChanges;
}

/** Sets of students, to assign activities to and to narrow the journal by. */
export class StudentGroups extends PagedModel<Page> {
  readonly groups = new Loaded(() => classDataManager.getStudentGroups(this.classId), { whenNeeded: true });
  readonly icons = new Loaded(
    async () => (await get<RecordList<GroupIcon>>("/api/class/student_group/icons")).objects,
    { whenNeeded: true },
  );
  @observable accessor newName = "";
  /** Stands for the group while its name is being written. */
  /** Of the group that was opened last. */
  @observableRef accessor draft!: GroupDraft;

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
    if (this.page === "groupList") return this.newName.trim() !== "";
    const { group, name, icon, members } = this.draft;
    const { objects: before } = group.person_ids;
    return (
      name !== group.name ||
      icon?.icon_id !== group.icon_id ||
      members.size !== before.length ||
      !before.every((id) => members.has(id))
    );
  }

  leaveGroup = async (): Promise<void> => {
    if (!this.holdsWork || (await askToLeave())) this.backToList();
  };

  backToList = (): void => {
    this.returnTo("groupList");
    void this.groups.load();
  };

  @action type(name: string): void {
    this.newName = name;
  }

  @action rename(name: string): void {
    this.draft.name = name;
  }

  openGroup(group: StudentGroup): void {
    const { name, icon_id, icon_url, person_ids } = group;
    runInAction(() => {
      this.draft = observable(
        {
          group,
          name,
          icon: icon_id && icon_url ? { icon_id, icon_url } : undefined,
          members: observable.set(person_ids.objects),
          changes: new NamedChanges(),
        },
        {},
        { deep: false },
      );
    });
    this.open("groupInfo");
  }

  @action chooseIcon(icon: GroupIcon): void {
    this.draft.icon = icon;
    this.returnTo("groupInfo");
  }

  addGroup = async (): Promise<void> => {
    if (!this.newName.trim()) {
      void tell({ message: "Please enter a name for the new group!" });
      return;
    }
    const reply = await this.#change<{ group: StudentGroup }>("edit", { name: this.newName });
    if (!reply) return;
    runInAction(() => (this.newName = ""));
    this.openGroup(reply.group);
  };

  saveGroup = async (): Promise<void> => {
    const { group, name, icon, members, changes } = this.draft;
    if (!name.trim()) {
      void tell({ message: t("manageStudentGroups:noNameError") });
      return;
    }
    // What a co-teacher has changed meanwhile stays.
    const former = { name: group.name, icon: group.icon_id };
    const changed = changes.fields(former, { name, icon: icon?.icon_id });
    const students = changes.lists(group.person_ids.objects, members);
    const params = {
      group_id: group.person_group_id,
      name,
      icon: icon?.icon_id,
      student_ids: students.wanted.join(","),
      former_name: "name" in changed ? undefined : name,
      former_icon: "icon" in changed ? undefined : icon?.icon_id,
      former_student_ids: students.former.join(","),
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
    if (isSure && (await this.#change("delete", { group_id: this.draft.group.person_group_id })))
      this.backToList();
  };

  async #change<Reply>(deed: "edit" | "delete", params: object): Promise<Reply | undefined> {
    const path = `/api/class/student_group/${deed}`;
    const request = () => post<Reply>(path, { ...params, class_id: this.classId });
    const reply = await this.once(() => orTell(request()));
    // Also after a failure: what was read meanwhile may be either.
    classDataManager.noteGroupsChange();
    return reply;
  }
}
