import { isLtiSession } from "../core/account/lti_launch";
import type { ItemPerson } from "../core/records/item";
import { lazyComponent } from "../core/utils/load_on_demand";
import { openDialog, type DialogOptions } from "../design/dialogs/open_dialog";
import styles from "./dialogs.module.css";
import type { ItemImageModalOptions, ItemModalOptions } from "./item_modal/item_modal_options";
import type { Post } from "./records/posts";
import { fileIntoFolders } from "./tagging/file_into_folders";
import type { TaggedFoldersHost } from "./tagging/manage_tagged_folders_controller";

/**
 * The dialogs that open from a post. They change the record that they are given, so that the post behind them shows it
 * at once. Each comes in a script of its own when it is first opened.
 */
const ExportItems = lazyComponent(() => import("./export/export_items"));
const ItemModal = lazyComponent(() => import("./item_modal/item_modal"));
const ItemPreview = lazyComponent(() => import("./item_modal/item_preview"));
const PostDate = lazyComponent(() => import("./tagging/post_date"));
const PrivateNotes = lazyComponent(() => import("./private_notes/private_notes"));
const SeenBy = lazyComponent(() => import("./item_modal/seen_by"));
const TaggedFoldersEditor = lazyComponent(() => import("./tagging/tagged_folders_editor"));
const TaggedSkillsEditor = lazyComponent(() => import("./tagging/tagged_skills_editor"));
const TaggedStudentsEditor = lazyComponent(() => import("./tagging/tagged_students_editor"));

/** It stays as high as it is, whatever list or form stands in it. */
const sheet = (name: string): DialogOptions => ({ name, fullWidth: true, paperClassName: styles.sheet });

const small = { maxWidth: "xs", fullWidth: true } as const;

/** An activity saves its folders itself. */
export function openPromptFoldersEditor(host: TaggedFoldersHost) {
  return openDialog((dialog) => <TaggedFoldersEditor host={host} dialog={dialog} />, sheet("taggedFolders"));
}

export function openItemModal(itemId: string, options: ItemModalOptions = {}) {
  return openDialog<unknown>((dialog) => <ItemModal itemId={itemId} options={options} dialog={dialog} />, {
    name: "itemModal",
    fullScreen: true,
    // Within a learning platform the key leads back there.
    closesOnEscape: !isLtiSession(),
  });
}

/** The work alone. */
export function openItemImageModal(item: Post, options: ItemImageModalOptions = {}) {
  return openDialog((dialog) => <ItemPreview item={item} options={options} dialog={dialog} />, {
    name: "itemPreview",
    fullScreen: true,
  });
}

export function openSeenByModal(people: readonly ItemPerson[]) {
  return openDialog((dialog) => <SeenBy people={people} dialog={dialog} />, { name: "seenBy", ...small });
}

export function openPrivateNotesModal(item: Post) {
  return openDialog((dialog) => <PrivateNotes item={item} dialog={dialog} />, sheet("privateNotes"));
}

export function openManageTaggedSkillsItem(item: Post, onSkillsUpdate?: (item: Post) => void) {
  return openDialog(
    (dialog) => <TaggedSkillsEditor item={item} onSkillsUpdate={onSkillsUpdate} dialog={dialog} />,
    sheet("taggedSkills"),
  );
}

/** `onRemoved` hears of the folders that the post has left. */
export function openTaggedFoldersEditor(item: Post, onRemoved?: (folderIds: string[]) => void) {
  return openPromptFoldersEditor({
    classId: item.class_id ?? "",
    item,
    updateTaggedFolders: (change) => fileIntoFolders(item, change, onRemoved),
  });
}

/** `onLeftFeed` hears when the journal on show no longer holds the post. */
export function openTaggedStudentsEditor(item: Post, onLeftFeed?: () => void) {
  return openDialog(
    (dialog) => <TaggedStudentsEditor item={item} onLeftFeed={onLeftFeed} dialog={dialog} />,
    sheet("taggedStudents"),
  );
}

export function openDateSelector(item: Post) {
  return openDialog((dialog) => <PostDate item={item} dialog={dialog} />, { name: "postDate", ...small });
}

/** Makes a PDF of the posts that fit. */
export function openExportModal(taskParameters: Record<string, string | undefined>) {
  return openDialog((dialog) => <ExportItems taskParameters={taskParameters} dialog={dialog} />, {
    name: "exportItems",
    ...small,
  });
}
