/*
 * Turns a post's step and kind into two titles: the heading text and the localization key for the
 * window. Both look the step up in a table, except that "create_item" goes by kind in a second
 * table. The tables are partial, so a missing entry gives an empty heading, but no key at all for
 * the window. Attaching to something else changes the heading only.
 */
import { accountStore } from "../../core/account/account_store";
import { ItemType } from "../../core/records/enums";
import type { LocalizationKey, TextKey } from "../../strings";
import type { PostStep } from "./next_step";
import type { PostAttributes } from "./post_attributes";

interface TitledPost {
  step: PostStep | null;
  itemType?: string;
  isCreating: boolean;
  attributes: Pick<PostAttributes, "attachmentTargetType" | "initialTitle">;
}

const TITLES: Partial<Record<string, string>> = {
  uploading_file: "Uploading File",
  loading_item: "Loading Item",
  edit_item: "Explain and Reflect",
  edit_audio: "Record Your Voice",
  tag_students: "Select Students",
};

/** Of the first step after the choice, by the kind that was chosen. */
const CREATING_TITLES: Partial<Record<string, string>> = {
  image: "Take a Photo",
  collection: "Create and Reflect",
  upload_file: "Add a File",
  text: "Type a Note",
};

/**
 * Target types that read differently from their own name. Others are just capitalized, so "folder"
 * would become "Folder".
 */
const TARGETS: Partial<Record<string, string>> = { prompt: "Activity", brevolin_message: "Message" };

/**
 * An attachment target is checked first and outranks `initialTitle`. With target "prompt", kind
 * "image" and a post being created, "create_item" gives "Attach Image to Activity".
 */
export function getTitle({ step, itemType = "", attributes, isCreating }: TitledPost): string {
  const { attachmentTargetType, initialTitle } = attributes;
  // No step yet counts as choosing, so the table lookups further down never meet null.
  const isChoosing = step === null || step === "choose_type";
  if (attachmentTargetType) {
    const target = TARGETS[attachmentTargetType] ?? capitalize(attachmentTargetType);
    if (isChoosing) return "Attach Item";
    return `Attach ${attachedThing(itemType, isCreating)} to ${target}`;
  }
  if (isChoosing) {
    if (initialTitle) return initialTitle;
    return accountStore.isTeacher() ? "Post Student Work" : "Post Your Work";
  }
  if (step === "create_item") return CREATING_TITLES[itemType] ?? "";
  if (step === "edit_text") return itemType === ItemType.TEXT ? "Edit Note" : "Type a Caption";
  return TITLES[step] ?? "";
}

/**
 * Stored work other than text is just an "Item"; its kind is named only while it is being created.
 */
function attachedThing(itemType: string, isCreating: boolean): string {
  if (itemType === ItemType.TEXT) return "Note";
  if (!isCreating) return "Item";
  return itemType === "upload_file" ? "File" : capitalize(itemType);
}

const capitalize = (word: string) => word.charAt(0).toUpperCase() + word.slice(1);

const WINDOW_TITLES: Partial<Record<string, TextKey>> = {
  choose_type: "windowTitles:creativeTools.selectTool",
  uploading_file: "windowTitles:creativeTools.canvas",
  edit_drawing: "windowTitles:creativeTools.canvas",
  edit_item: "windowTitles:creativeTools.explainAndReflect",
  tag_students: "windowTitles:creativeTools.selectStudents",
  tag_folders: "windowTitles:creativeTools.selectFoldersAndSkills",
};

const CREATING_WINDOW_TITLES: Partial<Record<string, TextKey>> = {
  image: "windowTitles:creativeTools.photo",
  video: "windowTitles:creativeTools.video",
  collection: "windowTitles:creativeTools.canvas",
  link: "windowTitles:creativeTools.canvas",
  upload_file: "windowTitles:creativeTools.upload",
  text: "windowTitles:creativeTools.addNote",
};

/** Nothing where the window keeps the one it has. */
export function getWindowTitle({ step, itemType = "" }: TitledPost): LocalizationKey | undefined {
  // A caption on "edit_text" finds no entry and yields undefined, as does a null step, which is
  // looked up as "".
  const i18nKey =
    step === "create_item"
      ? CREATING_WINDOW_TITLES[itemType]
      : step === "edit_text" && itemType === ItemType.TEXT
        ? "windowTitles:creativeTools.editNote"
        : WINDOW_TITLES[step ?? ""];
  return i18nKey && { i18nKey };
}
