/*
 * Keeps the state behind the folder manager: the loaded sections, the form on show and the folder
 * being changed. A form is set up first, by describeNew or edit, and then create, save or remove
 * sends it off. After a success the loaded sections are altered on the spot instead of being
 * fetched again, the screen behind is noted as outdated and the list page returns. When a request
 * brings nothing back, the method stops before any of that. save and remove rely on edit having
 * run, because they use the folder it has stored.
 */
import { action, observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { get, post } from "../../core/api/request";
import type { ClassFolder } from "../../core/records/class_info";
import { EditedRecord } from "../../core/store/edited_record";
import { Loaded } from "../../core/store/loaded";
import type { FolderSection } from "../../core/utils/folder_utils";
import { ask, tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { newFolder } from "./folder_editor";
import { saveOrLeave } from "../save_or_leave";
import { noteOutdatedScreen, refreshScreenAfter } from "../screen_refresh";

export type FoldersPage = "folder_list" | "edit_folder" | "create_folder";
type Section = FolderSection<ClassFolder> & { name?: string };

/** The folders of a class, to be made, changed and removed. */
export class Folders extends PagedModel<FoldersPage> {
  readonly sections = new Loaded(
    async () => {
      const params = { class_id: this.classId, mode: "class_folder_list" };
      // MobX makes the whole reply observable in depth, so that pushing a folder, replacing a list
      // or assigning to a folder below shows up in the dialog.
      return observable((await get<{ tag_lists: Section[] }>("/api/class/tags_v2", params)).tag_lists);
    },
    { whenNeeded: true },
  );
  /** What the form on show describes. */
  @observableRef accessor input = newFolder();
  /** The one that is being changed. */
  #folder: ClassFolder | undefined;

  constructor(
    dialog: OpenDialog<unknown>,
    private readonly classId: string,
  ) {
    super(dialog, "folder_list");
    refreshScreenAfter(dialog);
  }

  /**
   * Makes a fresh form each time, so nothing typed into an abandoned one comes back.
   */
  @action describeNew = (): void => {
    this.input = newFolder();
    this.#folder = undefined;
    this.open("create_folder");
  };

  @action edit = (folder: ClassFolder): void => {
    // The colour changes its name here: tag_color of the folder becomes tag_color_value, the name
    // under which save sends it.
    this.input = new EditedRecord({ tag_name: folder.tag_name, tag_color_value: folder.tag_color });
    this.#folder = folder;
    this.open("edit_folder");
  };

  create = async (): Promise<void> => {
    const { edited } = this.input;
    // A name of blanks only counts as missing: "   " trims to nothing. The name itself is sent as
    // typed.
    if (!edited.tag_name.trim()) return void tell({ message: "Please enter a name for your folder." });
    const folder = await this.once(() => orTell(classDataManager.createFolder(this.classId, edited)));
    if (!folder) return;
    runInAction(() => {
      // Needs loaded sections. The buttons that lead to the new folder page appear only once they
      // are there.
      const sections = this.sections.value!;
      if (!sections.length) sections.push({ name: "FOLDERS", tags: { objects: [] } });
      // The new folder joins the last section. That section is read back from the array because
      // MobX stores an observable version of what is pushed, not the plain object itself.
      sections.at(-1)!.tags.objects.push(folder);
    });
    noteOutdatedScreen();
    this.returnTo("folder_list");
  };

  /** The way back saves. */
  save = async (): Promise<void> => {
    const { edited, stored, changes, holdsWork } = this.input;
    const folder = this.#folder!;
    if (!edited.tag_name.trim()) {
      // The saved one comes back, so that the next press leaves.
      this.input.change({ tag_name: stored.tag_name });
      return void tell({ message: "Please enter a name for the folder!" });
    }
    // An untouched form sends nothing and goes straight back to the list.
    if (holdsWork) {
      // Only what differs goes out: after a new colour alone, the request holds the two ids and
      // tag_color_value.
      const params = { class_id: this.classId, tag_id: folder.tag_id, ...changes };
      const request = () => post<{ tag: ClassFolder }>("/api/class/tags/edit", params);
      const reply = await this.once(() => saveOrLeave(request(), this.#giveUp));
      if (!reply) return;
      // The class data may hold another object for the same folder than the list does, so both
      // receive the reply.
      const cached = classDataManager.getFolder(this.classId, folder.tag_id);
      runInAction(() => {
        Object.assign(folder, reply.tag);
        if (cached) Object.assign(cached, reply.tag);
      });
      noteOutdatedScreen();
    }
    this.returnTo("folder_list");
  };

  /** A colleague may have removed it. */
  readonly #giveUp = (): void => {
    this.returnTo("folder_list");
    void this.sections.load();
  };

  /**
   * The last form stays in `input` after the return to the list, so the page is checked too;
   * otherwise an abandoned form would still count as unsaved work.
   */
  override get holdsWork(): boolean {
    return this.page !== "folder_list" && this.input.holdsWork;
  }

  leaveNew = async (): Promise<void> => {
    const question = "Your folder hasn't been saved. Are you sure you want to exit?";
    if (await ask({ message: question })) this.returnTo("folder_list");
  };

  remove = async (): Promise<void> => {
    // Taken before the question, so that the request and the clean-up concern the folder that was
    // asked about.
    const { tag_id, tag_name } = this.#folder!;
    const isSure = await ask({
      title: "Permanently Remove Folder?",
      message: `Are you sure you want to remove ${tag_name} from your class?`,
      ok: "Remove Folder",
      tone: "DANGER",
    });
    if (!isSure) return;
    const request = () => post("/api/class/tags/remove", { class_id: this.classId, tag_id });
    if (!(await this.once(() => orTell(request())))) return;
    classDataManager.removeFolder(this.classId, tag_id);
    runInAction(() => {
      // Goes through every section, as the folder is looked up by its id and not by where it
      // stood.
      for (const { tags } of this.sections.value!) {
        tags.objects = tags.objects.filter((folder) => folder.tag_id !== tag_id);
      }
    });
    noteOutdatedScreen();
    this.returnTo("folder_list");
  };
}
