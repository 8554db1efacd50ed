import type { TestID } from "../../design/layout/test_id";
import { ImageAssets } from "../../design/pictures/image_assets";
import { addCaption } from "../tools/add_caption";
import { addLabel } from "../tools/add_label";
import { uploadFiles } from "../tools/upload_files";
import type { EditorAction } from "./editor_action";

/** A button that unfolds into several actions. */
export interface ActionMenu {
  label: string;
  testID: TestID;
  icon: string;
  instrument?: string;
  actions: readonly EditorAction[];
}

/** The column of tools beside the page, from top to bottom. */
export const TOOLBAR: readonly (EditorAction | ActionMenu)[] = [
  addLabel,
  {
    label: "Camera Tools",
    testID: ":add-photo-menu",
    icon: ImageAssets.Icons.photo_tool_black,
    instrument: "CreativeTools:AddPhotoMenu",
    actions: [uploadFiles],
  },
  {
    label: "More Tools",
    testID: ":more-options-menu",
    icon: ImageAssets.Icons.three_dots_black,
    actions: [addCaption],
  },
];

export function isMenu(entry: EditorAction | ActionMenu): entry is ActionMenu {
  return "actions" in entry;
}

/** Every action of the toolbar, for its keys. */
export const TOOL_ACTIONS: readonly EditorAction[] = TOOLBAR.flatMap((entry) =>
  isMenu(entry) ? entry.actions : entry,
);
