import { isLtiSession } from "../core/account/lti_launch";
import { pausePlayers } from "../core/environment/one_sound";
import type { ItemRecord } from "../core/records/item";
import { dialog, type DialogOptions } from "../design/dialogs/open_dialog";
import styles from "./dialogs.module.css";
import type { ItemModalOptions } from "./item_modal/item_modal_options";

/* The dialogs that open from a post. They change the record that they are given, so that the post behind them shows it
   at once. */

/** It stays as high as it is, whatever list or form stands in it. */
const sheet = (name: string): DialogOptions => ({
  name,
  fillsPhones: true,
  paperClassName: styles.sheet,
});

const openItem = dialog(
  () => import("./item_modal/item_modal"),
  // Within a learning platform the key leads back there.
  () => ({ name: "itemModal", fullScreen: true, closesOnEscape: !isLtiSession() }),
);

/** What sounds on the page behind it would have no button any more. */
export const openItemModal = (itemId: string, options: ItemModalOptions = {}) => {
  pausePlayers();
  return openItem({ itemId, options });
};

/** As it came with its code: some may see the post in no other way, and would ask for it in vain. */
export const openScannedPost = (post: ItemRecord) => openItemModal(post.item_id, { scannedPost: post });

/** The work alone. Children look at an activity's example while its instructions are read to them. */
export const openItemPreview = dialog(() => import("./item_modal/item_preview"), {
  name: "itemPreview",
  fullScreen: true,
});

export const openSeenBy = dialog(() => import("./item_modal/seen_by"), { name: "seenBy", maxWidth: "xs" });

export const openPrivateNotes = dialog(() => import("./private_notes/private_notes"), sheet("privateNotes"));

export const openTaggedSkillsEditor = dialog(
  () => import("./tagging/tagged_skills_editor"),
  sheet("taggedSkills"),
);

export const openFoldersEditor = dialog(
  () => import("./tagging/tagged_folders_editor"),
  sheet("taggedFolders"),
);

export const openTaggedStudentsEditor = dialog(
  () => import("./tagging/tagged_students_editor"),
  sheet("taggedStudents"),
);

export const openPostDate = dialog(() => import("./tagging/post_date"), { name: "postDate", maxWidth: "xs" });

/** Makes a PDF of the posts that fit. */
export const openExport = dialog(() => import("./export/export_items"), {
  name: "exportItems",
  maxWidth: "xs",
});
