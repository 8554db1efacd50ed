/*
 * Builds the fixed lists of choices from which labels, shapes and response frames get their look.
 * Small builder functions derive the action, test id and texts of each entry from a few arguments,
 * so these stay in step with each other. A preset carries a function from a colour to CSS, so one
 * entry can be drawn in whichever colour is current. Labels also have fonts and alignments, which
 * the other two menus leave out.
 */
import type { Style } from "../../design/layout/style_sheet";
import type { TestID } from "../../design/layout/test_id";
import { ImageAssets } from "../../design/pictures/image_assets";
import { ColorUtils } from "../../design/theme/color_utils";
import { Colors } from "../../design/theme/colors";
import { CanvasFonts, type LabelPattern, type TextAlignment } from "../styles/canvas_fonts";

/**
 * The action tells the entries of a menu apart, while the text and the accessibility label are
 * plain English here and don't pass through the translations.
 */
interface StyleMenuItem {
  action: string;
  testId: TestID;
  text: string;
  accessibilityLabel: string;
}

export interface FontItem extends StyleMenuItem {
  fontFamily: string;
  /** Its name, written in the font itself. */
  preview: string;
}

interface AlignmentItem extends StyleMenuItem {
  alignment: TextAlignment;
  iconSrc: string;
}

interface PresetItem extends StyleMenuItem {
  /** Only those of labels, which show letters. */
  pattern?: LabelPattern;
  preview: (color: string) => Style;
}

/**
 * Only the presets are required. A reader of a menu must cope with missing fonts and alignments,
 * as shapes and frames have neither.
 */
export interface StyleMenu {
  fontsLeftColumn?: FontItem[];
  fontsRightColumn?: FontItem[];
  style: PresetItem[];
  alignment?: AlignmentItem[];
}

/**
 * "Newspaper" gives the action "label-newspaper-font" and the test id ":label-newspaper-font".
 * Only the case is changed, so a name with a space would carry it into both.
 */
function fontItem(name: string, fontFamily: string): FontItem {
  const action = `label-${name.toLowerCase()}-font`;
  return {
    action,
    testId: `:${action}`,
    text: `Label ${name} Font`,
    accessibilityLabel: `${name} Font`,
    fontFamily,
    preview: name,
  };
}

function alignmentItem(alignment: TextAlignment, name: string, iconSrc: string): AlignmentItem {
  const action = `label-${alignment}-alignment`;
  return {
    action,
    testId: `:${action}`,
    text: `Label ${name} Alignment`,
    accessibilityLabel: `Align ${alignment}`,
    alignment,
    iconSrc,
  };
}

/**
 * The action follows the pattern but the test id and text follow the position: position 2 with
 * "border" gives "label-border-pattern" and ":label-preset-2". Moving a preset therefore leaves
 * its action as it was.
 */
function labelPreset(position: number, pattern: LabelPattern, preview: PresetItem["preview"]): PresetItem {
  const text = `Label Preset ${position}`;
  return {
    action: `label-${pattern}-pattern`,
    testId: `:label-preset-${position}`,
    text,
    accessibilityLabel: text,
    pattern,
    preview,
  };
}

/**
 * Here the action holds the position too: "frame" and 2 give "framePreset2" and ":frame-preset-2".
 * Renumbering a preset changes its action as well.
 */
function preset(kind: "shape" | "frame", position: number, preview: PresetItem["preview"]): PresetItem {
  const text = `${kind === "shape" ? "Shape" : "Frame"} Preset ${position}`;
  return {
    action: `${kind}Preset${position}`,
    testId: `:${kind}-preset-${position}`,
    text,
    accessibilityLabel: text,
    preview,
  };
}

/**
 * Shared by the second preset of shapes and of frames, so a change here shows in both menus. The
 * border preset of labels has its own, thinner line.
 */
const bordered = (color: string): Style => ({
  backgroundColor: Colors.transparentWhite50,
  border: `4px solid ${color}`,
});
const filled = (color: string): Style => ({ backgroundColor: color });

/**
 * The given colour goes to the letters in the first two presets. In the third it becomes the
 * background and the letters are white.
 */
export const LABEL_STYLE_MENU: StyleMenu = {
  fontsLeftColumn: [
    fontItem("Newspaper", CanvasFonts.newspaperFont),
    fontItem("Feather", CanvasFonts.featherFont),
    fontItem("Script", CanvasFonts.scriptFont),
  ],
  fontsRightColumn: [
    fontItem("Classic", CanvasFonts.classicFont),
    fontItem("Narrow", CanvasFonts.narrowFont),
    fontItem("Comic", CanvasFonts.comicFont),
  ],
  style: [
    labelPreset(1, "plain", (color) => ({ color })),
    labelPreset(2, "border", (color) => ({
      color,
      fontWeight: CanvasFonts.classicFontWeight,
      backgroundColor: Colors.transparentWhite50,
      border: `2px solid ${color}`,
    })),
    labelPreset(3, "fill", (color) => ({ color: Colors.white, backgroundColor: color })),
  ],
  alignment: [
    alignmentItem("left", "Left", ImageAssets.Icons.align_left),
    alignmentItem("center", "Center", ImageAssets.Icons.align_center),
    alignmentItem("right", "Right", ImageAssets.Icons.align_right),
  ],
};

export const SHAPE_STYLE_MENU: StyleMenu = {
  style: [
    preset("shape", 1, (color) => ({ backgroundColor: ColorUtils.setAlpha(color, 0.5) })),
    preset("shape", 2, bordered),
    preset("shape", 3, filled),
  ],
};

export const FRAME_STYLE_MENU: StyleMenu = {
  style: [
    preset("frame", 1, (color) => ({ border: `2px dashed ${color}` })),
    preset("frame", 2, bordered),
    preset("frame", 3, filled),
  ],
};
