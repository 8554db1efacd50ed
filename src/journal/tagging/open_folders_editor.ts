/*
 * Opens the folder editor for a post and gives it a function that saves the chosen change. The
 * editor calls back with added and removed folders, which are sent as lists of ids, and the
 * boolean it gets tells whether the save went through. Other screens hear of the change just after
 * a success.
 */
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { accountStore } from "../../core/account/account_store";
import type { ClassFolder } from "../../core/records/school";
import { openActivityFoldersEditor } from "../dialogs";
import { changePost } from "../records/change_post";
import type { Post } from "../records/posts";
import type { FolderTagChange } from "./manage_tagged_folders_controller";

const idsOf = (folders: readonly ClassFolder[]) => folders.map(({ tag_id }) => tag_id);

/** `onRemoved` hears of the folders that the post has left. */
export function openTaggedFoldersEditor(item: Post, onRemoved?: (folderIds: string[]) => void) {
  const host = {
    classId: item.class_id ?? "",
    item,
    updateTaggedFolders: (change: FolderTagChange) => fileIntoFolders(item, change, onRemoved),
  };
  return openActivityFoldersEditor({ host });
}

/** False when the post stays where it is. */
async function fileIntoFolders(
  item: Post,
  { addedFolders, removedFolders }: FolderTagChange,
  onRemoved?: (folderIds: string[]) => void,
): Promise<boolean> {
  // Worked out once, so that the request and onRemoved are given the same ids.
  const removed = idsOf(removedFolders);
  const isDone = await orTell(
    changePost(item, "/api/item/update_item_tags", {
      added_tag_id_list: idsOf(addedFolders).join(","),
      removed_tag_id_list: removed.join(","),
      user_id: accountStore.personId,
    }),
  );
  if (!isDone) return false;
  classDataManager.noteStudentsChange();
  // Also called when folders were merely added; the list is empty then, so a listener has to cope
  // with that.
  onRemoved?.(removed);
  return true;
}
