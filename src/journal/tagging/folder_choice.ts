import { computed, observable, observableRef, runInAction } from "mobx";
import { newFolder } from "../../classes";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { accountStore } from "../../core/account/account_store";
import { insist } from "../../core/api/insist";
import { get, type RequestOptions } from "../../core/api/request";
import type { ClassFolder, FolderInput } from "../../core/records/class_info";
import { TEACHERS_FOLDERS } from "../../core/records/item";
import type { EditedRecord } from "../../core/store/edited_record";
import { foldersForActivities, type FolderSection } from "../../core/utils/folder_utils";
import { LatestOnly } from "../../core/utils/latest_only";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask, tell } from "../../design/dialogs/ask";

/** The posts in it may not be counted yet. */
export type ListedFolder = Omit<ClassFolder, "count"> & Partial<Pick<ClassFolder, "count">>;
export type ClassFolderSection = FolderSection<ListedFolder> & { name?: string };

/** The folders of a class with ticks before them, and the form for one more. */
export class FolderChoice {
  /** Nothing until they have come. */
  @observable accessor folderSections: ClassFolderSection[] | null = null;
  @observable accessor hasFailed = false;
  readonly checkedFolderIds = observable.set<string>();
  /** While it is there, its form stands in place of the list. */
  @observableRef accessor inputData: EditedRecord<FolderInput> | null = null;
  readonly creating = new OneAtATime();
  readonly #renewals = new LatestOnly();

  constructor(
    private readonly classId: string,
    private readonly isForActivities = false,
  ) {}

  /** A folder has a name, and isn't sent yet: whoever goes elsewhere is asked first. */
  get holdsWork(): boolean {
    return !this.creating.isBusy && Boolean(this.inputData?.edited.tag_name.trim());
  }

  @computed get folders(): ListedFolder[] {
    return this.folderSections?.flatMap(({ tags }) => tags.objects) ?? [];
  }

  /** False when the folders didn't come; the person knows by then. */
  async load(): Promise<boolean> {
    this.hasFailed = false;
    const reply = await orTell(this.#ask());
    runInAction(() => {
      this.hasFailed = !reply;
      if (!reply) return;
      const { tag_lists } = reply;
      this.folderSections = this.isForActivities ? foldersForActivities(tag_lists) : tag_lists;
    });
    return reply !== undefined;
  }

  /** For a new post, which goes up on a lost line, too: what the class's record holds is enough, and news follow. */
  begin(): void {
    const folders = classDataManager.get(this.classId).class_tag_list?.objects ?? [];
    this.folderSections = [
      ...(accountStore.isInstructor()
        ? [{ name: "TEACHERS ONLY", tags: { objects: [...TEACHERS_FOLDERS] } }]
        : []),
      { name: "FOLDERS", tags: { objects: [...folders] } },
    ];
    const isLatest = this.#renewals.start();
    void insist(async () => {
      const { tag_lists } = await this.#ask({ movesNobody: true });
      if (isLatest()) this.folderSections = tag_lists;
    });
  }

  #ask(options?: RequestOptions): Promise<{ tag_lists: ClassFolderSection[] }> {
    return get("/api/class/tags_v2", { class_id: this.classId, mode: "tag_list" }, options);
  }

  readonly describeNewFolder = (): void => {
    this.inputData = newFolder();
  };

  /** The way back from the form. A folder that is on its way joins the list when it has arrived. */
  readonly leaveNewFolder = async (): Promise<void> => {
    const message = "Your folder hasn't been saved. Are you sure you want to exit?";
    if (this.creating.isBusy || (await ask({ message }))) this.inputData = null;
  };

  readonly createNewFolder = async (): Promise<void> => {
    const { classId, inputData } = this;
    if (!inputData || this.creating.isBusy) return;
    const { edited } = inputData;
    if (!edited.tag_name.trim()) {
      void tell({ message: "Please enter a name for your folder." });
      return;
    }
    // A list that comes meanwhile may have it or not.
    this.#renewals.cancel();
    const folder = await this.creating.run(() => orTell(classDataManager.createFolder(classId, edited)));
    if (!folder) {
      // Also for those who have left the form meanwhile.
      this.inputData ??= inputData;
      return;
    }
    runInAction(() => {
      this.#add(folder);
      if (this.inputData === inputData) this.inputData = null;
    });
    showFolder(folder);
  };

  #add(folder: ClassFolder): void {
    this.folderSections ??= [];
    if (!this.folderSections.length) this.folderSections.push({ name: "FOLDERS", tags: { objects: [] } });
    this.folderSections.at(-1)!.tags.objects.push(folder);
    this.checkedFolderIds.add(folder.tag_id);
  }
}

export const folderElementId = ({ tag_id }: ListedFolder): string => `folder-${tag_id}`;

/** Once the list is back. */
function showFolder(folder: ClassFolder): void {
  requestAnimationFrame(() => {
    document.getElementById(folderElementId(folder))?.scrollIntoView({ behavior: "smooth", block: "center" });
  });
}
