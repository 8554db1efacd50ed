/*
 * Describes the response frames on offer and turns a chosen one into a canvas object. The caller
 * first asks for the tools behind an option, may shorten that list, and then passes it on together
 * with a colour to get the frame. Adding the frame to a page is left to the caller.
 */
import type { Icon } from "../../design/icons/create_icon";
import { LetterT } from "../../design/icons/letter_t";
import { Camera } from "../../design/icons/camera";
import { StudentChoice } from "../../design/icons/student_choice";
import { Upload } from "../../design/icons/upload";
import { Video } from "../../design/icons/video";
import { VoiceFill } from "../../design/icons/voice_fill";
import { Microphone } from "../../design/icons/microphone";
import { KivoraShortcut, toolTypeDetails, type ToolType } from "../../canvas";

export interface ShortcutOption {
  /**
   * Serves as the key and in the test id of the picker's button as well, so it has to be unique in
   * the list.
   */
  id: ToolType | "studentChoice";
  accessibilityLabel: string;
  icon: Icon;
  text: string;
  subtext: string;
}

/** The response frames that a teacher can put onto a page. */
export const SHORTCUT_OPTIONS: readonly ShortcutOption[] = [
  {
    id: "camera",
    accessibilityLabel: "Photo Shortcut",
    icon: Camera,
    text: "Photo",
    subtext: "Takes a photo",
  },
  {
    id: "video",
    accessibilityLabel: "Video Shortcut",
    icon: Video,
    text: "Video",
    subtext: "Records a video",
  },
  {
    id: "voice",
    accessibilityLabel: "Voice Shortcut",
    icon: Microphone,
    text: "Voice",
    subtext: "Records student's voice",
  },
  {
    id: "drawAndRecord",
    accessibilityLabel: "Draw and Record Shortcut",
    icon: VoiceFill,
    text: "Record",
    subtext: "Records student's screen and voice",
  },
  {
    id: "text",
    accessibilityLabel: "Label Shortcut",
    icon: LetterT,
    text: "Label",
    subtext: "Creates a text field",
  },
  {
    id: "upload",
    accessibilityLabel: "Upload Shortcut",
    icon: Upload,
    text: "Upload",
    subtext: "Uploads a file of the student's choice",
  },
  {
    id: "studentChoice",
    accessibilityLabel: "Student Choice Shortcut",
    icon: StudentChoice,
    text: "Student Choice",
    subtext: "Gives students the option to choose a tool",
  },
];

export function makeShortcutFromOption(
  { id }: ShortcutOption,
  toolTypes: ToolType[],
  shortcutColor: string,
): KivoraShortcut {
  const frame = new KivoraShortcut({ toolTypes, shortcutColor, minScaleLimit: 0.25 });
  // The tool list may have been shortened before, so the id is what still tells which option the
  // frame came from.
  frame.kivoraShapeId = id;
  return frame;
}

export function toolTypesOf({ id }: ShortcutOption): ToolType[] {
  // The camera option gives just ["camera"], while studentChoice gives every key of
  // toolTypeDetails, so a tool added there joins it without a change here. Object.keys is typed as
  // plain strings, hence the cast.
  return id === "studentChoice" ? (Object.keys(toolTypeDetails) as ToolType[]) : [id];
}
