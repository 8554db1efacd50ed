/*
 * Lays out the toolbar as one ordered list, in which an entry is either a single action or a menu
 * holding several. The flat list of actions is derived from it once, when the module loads, so an
 * action added to the toolbar or to one of its menus is in both.
 */
import type { TestID } from "../../design/layout/test_id";
import { ImageAssets } from "../../design/pictures/image_assets";
import { addCaption } from "../tools/add_caption";
import { addFrame } from "../tools/add_frame";
import { addFromDrive } from "../tools/add_from_drive";
import { addLabel } from "../tools/add_label";
import { addLink } from "../tools/add_link";
import { addQuestion } from "../tools/add_question";
import { addShape } from "../tools/add_shape";
import { addVoice } from "../tools/add_voice";
import { changeBackground } from "../tools/change_background";
import { drawAndRecord } from "../tools/draw_and_record";
import { takePhoto } from "../tools/take_photo";
import { takeVideo } from "../tools/take_video";
import { uploadFiles } from "../tools/upload_files";
import type { EditorAction } from "./editor_action";

/** A button that unfolds into several actions. */
export interface ActionMenu {
  label: string;
  testID: TestID;
  icon: string;
  instrument?: string;
  /**
   * Having this property is what tells a menu from an action.
   */
  actions: readonly EditorAction[];
}

/** The column of tools beside the page, from top to bottom. */
export const TOOLBAR: readonly (EditorAction | ActionMenu)[] = [
  addLabel,
  drawAndRecord,
  {
    label: "Camera Tools",
    testID: ":add-photo-menu",
    icon: ImageAssets.Icons.photo_tool_black,
    instrument: "CreativeTools:AddPhotoMenu",
    actions: [takePhoto, takeVideo, uploadFiles, addFromDrive],
  },
  addQuestion,
  addFrame,
  {
    label: "More Tools",
    testID: ":more-options-menu",
    icon: ImageAssets.Icons.three_dots_black,
    actions: [addShape, changeBackground, addLink, addVoice, addCaption],
  },
];

/**
 * Looks for the property alone. An `EditorAction` that gained one called `actions` would be taken
 * for a menu, and `TOOL_ACTIONS` would then hold its contents instead of the action itself.
 */
export function isMenu(entry: EditorAction | ActionMenu): entry is ActionMenu {
  return "actions" in entry;
}

/** Every action of the toolbar, for its keys. */
export const TOOL_ACTIONS: readonly EditorAction[] = TOOLBAR.flatMap((entry) =>
  isMenu(entry) ? entry.actions : entry,
);
