/*
 * Keeps the ticks of a folder list and saves the difference from where the post or activity was
 * filed before. start() loads the folders and notes the starting point, and submitNewTags()
 * compares the ticks with it, so start() has to finish first. After a save the tags are read again
 * to find folders that didn't take, and in that case the dialog stays open with a fresh list.
 */
import { orTell } from "../../console/alerts/or_tell";
import { activities } from "../../console/data/activities";
import { accountStore } from "../../core/account/account_store";
import { post } from "../../core/api/request";
import type { Activity } from "../../core/records/activity";
import { changedIds, type ChangedIds } from "../../core/utils/changes";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { movePost } from "../records/change_post";
import type { Post } from "../records/posts";
import { FolderChoice } from "./folder_choice";

/** Of a class: a post or an activity. */
export interface FiledThing {
  item?: Post;
  activity?: Activity;
  /** The changes are saved. */
  onFiled?: (changes: ChangedIds) => void;
}

const POST_PATH = "/api/item/update_item_tags";
const ACTIVITY_PATH = "/api/prompt/update_tags";

/** Files a post or an activity into folders of its class. */
export class ManageTaggedFoldersController {
  readonly choice: FolderChoice;
  readonly saving = new OneAtATime();
  /** The folders in which it lies already. */
  #original = new Set<string>();

  constructor(
    private readonly filed: FiledThing,
    private readonly dialog: OpenDialog,
  ) {
    const { item, activity } = filed;
    // If both are given, the post supplies the class, as it also wins in #file and folderIdsOf.
    this.choice = new FolderChoice((item ?? activity)?.class_id ?? "", activity !== undefined);
  }

  async start(): Promise<void> {
    const { choice, dialog } = this;
    if (!(await choice.load())) {
      dialog.dismiss();
      return;
    }
    const tagged = folderIdsOf(this.filed);
    // Tags that aren't among the listed folders are left out, so they can't turn up as removed.
    // With tags a and b and a list of b and c, the starting point is b, and a stays on the post
    // whatever is ticked.
    this.#original = new Set(choice.folders.map(({ tag_id }) => tag_id).filter((id) => tagged.includes(id)));
    choice.checkedFolderIds.replace(this.#original);
  }

  submitNewTags = async (): Promise<void> => {
    const { choice, dialog, filed } = this;
    const changes = changedIds(this.#original, choice.checkedFolderIds);
    if (changes.added.length || changes.removed.length) {
      // Without a result the dialog stays open and the ticks are kept for another try.
      if (!(await this.saving.run(() => orTell(this.#file(changes))))) return;
      filed.onFiled?.(changes);
      if (await this.#tellOfDeleted(changes)) return;
    }
    dialog.close();
  };

  /** A colleague may have deleted a folder since it was listed. All else is saved, and another one can be chosen. */
  async #tellOfDeleted({ added }: ChangedIds): Promise<boolean> {
    // Read after the save: this relies on #file having brought the post or activity up to date. If
    // a and b were added and just a is present now, b is the one named.
    const present = folderIdsOf(this.filed);
    const deleted = this.choice.folders.filter(
      ({ tag_id }) => added.includes(tag_id) && !present.includes(tag_id),
    );
    if (!deleted.length) return false;
    const names = deleted.map(({ tag_name }) => `“${tag_name}”`).join(", ");
    void tell({ message: `Somebody has deleted ${names} meanwhile.` });
    // Loads the list anew and resets both the starting point and the ticks, so the next submit
    // compares with what has just been saved.
    await this.saving.run(() => this.start());
    return true;
  }

  async #file(changes: ChangedIds): Promise<unknown> {
    const { item, activity } = this.filed;
    if (item) return movePost(item, POST_PATH, fieldsOf(changes));
    // The caller has to give a post or an activity; with neither, this line throws.
    const params = { prompt_id: activity!.prompt_id, ...fieldsOf(changes) };
    const { prompt } = await post<{ prompt: Activity }>(ACTIVITY_PATH, params);
    return activities.take(prompt);
  }
}

const fieldsOf = ({ added, removed }: ChangedIds) => ({
  added_tag_id_list: added.join(","),
  removed_tag_id_list: removed.join(","),
  user_id: accountStore.personId,
});

function folderIdsOf({ item, activity }: FiledThing): string[] {
  return item ? (item.tag_ids ?? []) : (activity?.tags?.objects.map(({ tag_id }) => tag_id) ?? []);
}
