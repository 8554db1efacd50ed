/*
 * Hands the modal service the functions that open the journal's dialogs, which happens as soon as
 * this module is imported. Each entry wraps a lazily loaded component in openDialog, gives it the
 * arguments of the call together with its dialog handle, and returns what openDialog returns. The
 * editors of folders, skills and students share the sheet options with the private notes, the
 * smaller dialogs share another set, and a post and its preview take the full screen.
 */
import { openDialog, type DialogOptions } from "../../console/dialogs/dialog_list";
import { registerModals } from "../../console/dialogs/modal_service";
import { isLtiSession } from "../../core/account/lti_launch";
import type { SkillRecord } from "../../core/records/skill";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { fileIntoFolders } from "../tagging/file_into_folders";
import type { TaggedFoldersHost } from "../tagging/manage_tagged_folders_controller";
import styles from "./register_dialogs.module.css";

// Each comes when it is first opened.
const ExportItems = lazyComponent(() => import("../export/export_items"));
const ItemModal = lazyComponent(() => import("./item_modal"));
const ItemPreview = lazyComponent(() => import("./item_preview"));
const PostDate = lazyComponent(() => import("../tagging/post_date"));
const PrivateNotes = lazyComponent(() => import("../private_notes/private_notes"));
const SeenBy = lazyComponent(() => import("./seen_by"));
const SkillForm = lazyComponent(() => import("../tagging/skill_form"));
const TaggedFoldersEditor = lazyComponent(() => import("../tagging/tagged_folders_editor"));
const TaggedSkillsEditor = lazyComponent(() => import("../tagging/tagged_skills_editor"));
const TaggedStudentsEditor = lazyComponent(() => import("../tagging/tagged_students_editor"));

/** It stays as high as it is, whatever list or form stands in it. */
const sheet = (name: string): DialogOptions => ({ name, fullWidth: true, paperClassName: styles.sheet });

/**
 * The const assertion keeps the width as the literal "xs" instead of a plain string when this is
 * spread into the options below.
 */
const small = { maxWidth: "xs", fullWidth: true } as const;

/**
 * Two entries below end here: one builds a host around a post, the other lets its caller bring
 * one. What becomes of a change is up to the host.
 */
function openFolders(host: TaggedFoldersHost) {
  return openDialog((dialog) => <TaggedFoldersEditor host={host} dialog={dialog} />, sheet("taggedFolders"));
}

function openSkill(skill?: SkillRecord) {
  return openDialog<SkillRecord>((dialog) => <SkillForm skill={skill} dialog={dialog} />, sheet("skill"));
}

registerModals({
  // The options may be left out; the component then gets an empty object and never undefined.
  openItemModal: (itemId, options = {}) =>
    openDialog<unknown>((dialog) => <ItemModal itemId={itemId} options={options} dialog={dialog} />, {
      name: "itemModal",
      fullScreen: true,
      // Within a learning platform the key leads back there.
      closesOnEscape: !isLtiSession(),
    }),

  openItemImageModal: (item, options = {}) =>
    openDialog((dialog) => <ItemPreview item={item} options={options} dialog={dialog} />, {
      name: "itemPreview",
      fullScreen: true,
    }),

  openSeenByModal: (people) =>
    openDialog((dialog) => <SeenBy people={people} dialog={dialog} />, { name: "seenBy", ...small }),

  openPrivateNotesModal: (item) =>
    openDialog((dialog) => <PrivateNotes item={item} dialog={dialog} />, sheet("privateNotes")),

  openManageTaggedSkillsItem: (item, onSkillsUpdate) =>
    openDialog(
      (dialog) => <TaggedSkillsEditor item={item} onSkillsUpdate={onSkillsUpdate} dialog={dialog} />,
      sheet("taggedSkills"),
    ),

  // The wrapper takes no arguments, so nothing a caller passes by accident can end up as the skill
  // to edit.
  openNewSkillModal: () => openSkill(),
  // A skill counts only together with "editSkill". With another start state it is dropped, and the
  // form opens as it does for a new skill.
  openManageSkillsModal: (startState, skill) => openSkill(startState === "editSkill" ? skill : undefined),

  openTaggedFoldersEditor: (item, onRemoved) =>
    openFolders({
      classId: item.class_id ?? "",
      item,
      // The post and the caller's onRemoved are bound in here, so whoever calls this needs to pass
      // nothing but the change.
      updateTaggedFolders: (change) => fileIntoFolders(item, change, onRemoved),
    }),
  openPromptFoldersEditor: openFolders,

  openTaggedStudentsEditor: (item, onLeftFeed) =>
    openDialog(
      (dialog) => <TaggedStudentsEditor item={item} onLeftFeed={onLeftFeed} dialog={dialog} />,
      sheet("taggedStudents"),
    ),

  openDateSelector: (item) =>
    openDialog((dialog) => <PostDate item={item} dialog={dialog} />, { name: "postDate", ...small }),

  openExportModal: (taskParameters) =>
    openDialog((dialog) => <ExportItems taskParameters={taskParameters} dialog={dialog} />, {
      name: "exportItems",
      ...small,
    }),
});
