/*
 * Turns a preset and a colour into the properties that an object is given, and finds both again
 * from an object's properties. Two tables hold the looks of labels and shapes; a preset found in
 * neither is a frame's. A StylePreset never changes: its with-methods return new ones. Labels and
 * shapes are read back from border, fill and transparency, not from a stored name, so a look that
 * is changed in the tables must still be one that the functions at the end can tell from the
 * others.
 */
import type { FabricObject, Group, Textbox } from "fabric";
import { ColorUtils } from "../../design/theme/color_utils";
import { Colors } from "../../design/theme/colors";
import { isLabel, isResponseFrame } from "../objects/object_types";
import { isQuestionDropZone } from "../questions/question_object_types";
import { LABEL_PRESET_FONTS, fontWeightOf, type LabelPattern, type TextAlignment } from "./canvas_fonts";

export const LabelPresetIdentifiers = {
  PRESET_1: "labelPreset1",
  PRESET_2: "labelPreset2",
  PRESET_3: "labelPreset3",
} as const;

export const ShapePresetIdentifiers = {
  PRESET_1: "shapePreset1",
  PRESET_2: "shapePreset2",
  PRESET_3: "shapePreset3",
} as const;

export const FramePresetIdentifiers = {
  PRESET_1: "framePreset1",
  PRESET_2: "framePreset2",
  PRESET_3: "framePreset3",
} as const;

type LabelPresetIdentifier = (typeof LabelPresetIdentifiers)[keyof typeof LabelPresetIdentifiers];
export type ShapePresetIdentifier = (typeof ShapePresetIdentifiers)[keyof typeof ShapePresetIdentifiers];
export type FramePresetIdentifier = (typeof FramePresetIdentifiers)[keyof typeof FramePresetIdentifiers];
export type PresetIdentifier = LabelPresetIdentifier | ShapePresetIdentifier | FramePresetIdentifier;

/**
 * Either may be missing; the preset's own value then holds.
 */
interface CustomStyle {
  font?: string;
  alignment?: TextAlignment;
}

/** Properties to set on an object; for a frame, what its `updateStylePreset` takes. */
export type StyleRecord = Record<string, string | number | null>;

interface LabelPreset {
  font: string;
  alignment: TextAlignment;
  pattern: LabelPattern;
  look: (color: string) => StyleRecord;
}

const CLEAR = "rgba(0, 0, 0, 0.0)";

/**
 * Also looked up with the identifiers of shapes and frames, which find nothing. The class relies
 * on that undefined to know that it isn't dealing with a label.
 */
const labelPresets: Record<string, LabelPreset> = {
  [LabelPresetIdentifiers.PRESET_1]: {
    font: LABEL_PRESET_FONTS[0],
    alignment: "center",
    pattern: "plain",
    // The nulls take away the border of a preset that was worn before.
    look: (color) => ({
      backgroundColor: CLEAR,
      textboxBorderColor: null,
      textboxBorderWidth: null,
      textboxBorderRadius: null,
      fill: color,
    }),
  },
  [LabelPresetIdentifiers.PRESET_2]: {
    font: LABEL_PRESET_FONTS[1],
    alignment: "center",
    pattern: "border",
    // Border colour, width and radius must all be set and not 0, as presetOfLabel knows this
    // preset by the three together.
    look: (color) => ({
      backgroundColor: "rgba(255, 255, 255, 0.6)",
      textboxBorderColor: color,
      textboxBorderWidth: 4,
      textboxBorderRadius: 4,
      fill: color,
    }),
  },
  [LabelPresetIdentifiers.PRESET_3]: {
    font: LABEL_PRESET_FONTS[2],
    alignment: "center",
    pattern: "fill",
    // The radius alone isn't taken for a border when the label is read back, since colour and
    // width are null.
    look: (color) => ({
      backgroundColor: darkEnoughForWhiteText(color),
      textboxBorderColor: null,
      textboxBorderWidth: null,
      textboxBorderRadius: 4,
      fill: "rgba(255, 255, 255, 1.0)",
    }),
  },
};

const shapeLooks: Record<string, (color: string) => StyleRecord> = {
  // The half alpha is the mark of this preset: presetOfShape takes a fill between clear and opaque
  // for it.
  [ShapePresetIdentifiers.PRESET_1]: (color) => ({
    stroke: CLEAR,
    strokeWidth: 0,
    fill: ColorUtils.setAlpha(color, 0.5),
  }),
  [ShapePresetIdentifiers.PRESET_2]: (color) => ({
    fill: CLEAR,
    strokeWidth: 6,
    strokeMiterLimit: 4,
    stroke: color,
  }),
  [ShapePresetIdentifiers.PRESET_3]: (color) => ({ stroke: CLEAR, strokeWidth: 0, fill: color }),
};

/** How a label, shape or frame looks: one of three presets of its kind and a colour, for labels also font and alignment. */
export class StylePreset {
  readonly #identifier: PresetIdentifier;
  readonly #color: string;
  readonly #isPreview: boolean;
  readonly #custom: CustomStyle | undefined;

  constructor(identifier: PresetIdentifier, color: string, previewMode = false, customStyle?: CustomStyle) {
    this.#identifier = identifier;
    // One spelling for all colours, so that isEqual can compare strings: #00BCFF is kept as
    // rgba(0, 188, 255, 1).
    this.#color = ColorUtils.toRgbaString(color);
    this.#isPreview = previewMode;
    this.#custom = customStyle?.font || customStyle?.alignment ? customStyle : undefined;
  }

  getPresetIdentifier(): PresetIdentifier {
    return this.#identifier;
  }

  getColor(): string {
    return this.#color;
  }

  /** A look that is only being tried. */
  getIsPreviewMode(): boolean {
    return this.#isPreview;
  }

  getFont(): string | undefined {
    return this.#custom?.font ?? this.#labelPreset?.font;
  }

  getAlignment(): TextAlignment | undefined {
    return this.#custom?.alignment ?? this.#labelPreset?.alignment;
  }

  getPattern(): LabelPattern | undefined {
    return this.#labelPreset?.pattern;
  }

  /**
   * A label's look is completed with font, weight and alignment, and a shape's is used as it is. A
   * frame is in neither table and gets its preset by name, with the colour.
   */
  getStyle(): StyleRecord {
    const color = this.#color;
    if (this.#labelPreset) {
      const fontFamily = this.getFont()!;
      return {
        ...this.#labelPreset.look(color),
        fontFamily,
        fontWeight: fontWeightOf(fontFamily),
        textAlign: this.getAlignment()!,
      };
    }
    return shapeLooks[this.#identifier]?.(color) ?? { preset: this.#identifier, color };
  }

  /**
   * Compares the font and alignment that result, so a custom font that is the preset's own makes
   * no difference.
   */
  isEqual(other: StylePreset | null | undefined): boolean {
    return (
      other !== null &&
      other !== undefined &&
      this.#identifier === other.#identifier &&
      this.#color === other.#color &&
      this.#isPreview === other.#isPreview &&
      this.getFont() === other.getFont() &&
      this.getAlignment() === other.getAlignment()
    );
  }

  /** Drops a custom font and alignment: the preset is shown as it is meant. */
  withPresetIdentifier(identifier: PresetIdentifier, previewMode?: boolean): StylePreset {
    return new StylePreset(identifier, this.#color, previewMode);
  }

  withColor(color: string, previewMode?: boolean): StylePreset {
    return new StylePreset(this.#identifier, color, previewMode, this.#custom);
  }

  withFont(font: string): StylePreset {
    return this.#customised({ font });
  }

  withAlignment(alignment: TextAlignment): StylePreset {
    return this.#customised({ alignment });
  }

  /** Keeps font and alignment, unlike a change of the preset. */
  withPattern(pattern: LabelPattern): StylePreset {
    // Each pattern belongs to one preset, so another pattern means another preset: from plain to
    // border, labelPreset1 becomes labelPreset2 but goes on in DM Serif Text if that was its font.
    const identifiers = Object.values(LabelPresetIdentifiers);
    return this.#customised(
      {},
      identifiers.find((identifier) => labelPresets[identifier].pattern === pattern),
    );
  }

  static isObjectCustomStyle(
    identifier: PresetIdentifier,
    label: { fontFamily?: string; textAlign?: string },
  ): boolean {
    const preset = labelPresets[identifier] ?? labelPresets[LabelPresetIdentifiers.PRESET_3];
    return label.fontFamily !== preset.font || label.textAlign !== preset.alignment;
  }

  /** The look of a label, shape or frame as it stands on the canvas. */
  static fromFabricObject(object: FabricObject): StylePreset {
    if (isLabel(object)) return presetOfLabel(object as Textbox);
    // A frame without a preset reads as the first one, and without a readable colour as the
    // primary colour.
    if (isResponseFrame(object)) {
      const { PRESET_1 } = FramePresetIdentifiers;
      const preset = (object.stylePreset as FramePresetIdentifier | undefined) ?? PRESET_1;
      return new StylePreset(preset, colorOf(object.shortcutColor) ?? Colors.primary);
    }
    return presetOfShape(object);
  }

  get #labelPreset(): LabelPreset | undefined {
    return labelPresets[this.#identifier];
  }

  /**
   * Writes down the font and alignment now in force, even if they are the preset's own, and lets
   * the change override them. Without that, withPattern would switch to the font of the new
   * preset. The result is never a preview.
   */
  #customised(change: CustomStyle, identifier = this.#identifier): StylePreset {
    const custom = { font: this.getFont(), alignment: this.getAlignment(), ...change };
    return new StylePreset(identifier, this.#color, false, custom);
  }
}

function presetOfLabel(label: Textbox): StylePreset {
  const { PRESET_1, PRESET_2, PRESET_3 } = LabelPresetIdentifiers;
  // The border is looked at before the fill: a label with a full border is the second preset even
  // on an opaque background.
  const hasBorder = label.textboxBorderColor && label.textboxBorderWidth && label.textboxBorderRadius;
  const isFilled = !hasBorder && alphaOf(label.backgroundColor) === 1;
  const identifier = hasBorder ? PRESET_2 : isFilled ? PRESET_3 : PRESET_1;
  // If one of the two differs, both are stored.
  const customStyle = StylePreset.isObjectCustomStyle(identifier, label)
    ? { font: label.fontFamily, alignment: label.textAlign as TextAlignment }
    : undefined;
  // Text in the filled preset is white, so the colour has to come from the background.
  const color = colorOf(isFilled ? label.backgroundColor : label.fill) ?? Colors.black;
  return new StylePreset(identifier, color, false, customStyle);
}

function presetOfShape(shape: FabricObject): StylePreset {
  const { PRESET_1, PRESET_2, PRESET_3 } = ShapePresetIdentifiers;
  // A drawing shows its style in its parts, apart from the block behind it, and a drop zone in its box.
  const parts = "getObjects" in shape ? (shape as Group).getObjects() : [];
  // A shape without parts, or with nothing but blocks, is read by its own fill and stroke.
  const { fill, stroke } = isQuestionDropZone(shape)
    ? (shape.stylePreset as StyleRecord)
    : (parts.find((part) => !part.maintainFillColor) ?? shape);
  const fillAlpha = alphaOf(fill);
  const isSeeThrough = fillAlpha > 0 && fillAlpha < 1;
  // A see-through fill wins over any stroke. So a fill alpha of 0.5 gives the first preset, 0 with
  // a visible stroke the second, and 1 without a stroke the third.
  if (!isSeeThrough && alphaOf(stroke) > 0) return new StylePreset(PRESET_2, stroke as string);
  // Back to full alpha, since the first preset sets the half by itself: rgba(0, 188, 255, 0.5) has
  // to read as rgba(0, 188, 255, 1) to equal the preset it came from.
  const color = ColorUtils.setAlpha(colorOf(fill) ?? Colors.black, 1);
  return new StylePreset(isSeeThrough ? PRESET_1 : PRESET_3, color);
}

function alphaOf(fill: unknown): number {
  const color = colorOf(fill);
  return color ? ColorUtils.getAlpha(color) : 0;
}

/** Pages of others may hold colours by name, gradients or nothing. */
function colorOf(fill: unknown): string | undefined {
  // The cast lets through whatever the object holds. What throws becomes undefined, for which
  // alphaOf gives 0 and the other callers a default colour.
  try {
    return ColorUtils.toRgbaString(fill as string);
  } catch {
    return undefined;
  }
}

const LIGHTEST_BACKGROUND = 0.9;

/**
 * White, with a lightness of 1, is taken down to 0.9; a colour below that is returned unchanged.
 */
function darkEnoughForWhiteText(color: string): string {
  return ColorUtils.getLightness(color) < LIGHTEST_BACKGROUND
    ? color
    : ColorUtils.setLightness(color, LIGHTEST_BACKGROUND);
}
