/** The fonts that a label can have. */
export const CanvasFonts = {
  classicFont: "Poppins",
  newspaperFont: "DM Serif Text",
  featherFont: "Quicksand",
  comicFont: "Bangers",
  scriptFont: "Lobster Two",
  narrowFont: "Oswald",
  classicFontWeight: "700",
  regularFontWeight: "400",
  get allFonts(): string[] {
    return [
      this.classicFont,
      this.newspaperFont,
      this.featherFont,
      this.comicFont,
      this.scriptFont,
      this.narrowFont,
    ];
  },
};

export type TextAlignment = "left" | "center" | "right";
export type LabelPattern = "plain" | "border" | "fill";

/** What each label preset starts from. The names for loading carry a weight where it isn't the regular one. */
export const LabelPresetFonts = {
  preset1Font: CanvasFonts.newspaperFont,
  preset2Font: CanvasFonts.classicFont,
  preset3Font: CanvasFonts.featherFont,
  preset1Alignment: "center",
  preset2Alignment: "center",
  preset3Alignment: "center",
  preset1Pattern: "plain",
  preset2Pattern: "border",
  preset3Pattern: "fill",
  preset1FontGoogle: "DM Serif Text",
  preset2FontGoogle: "Poppins:700",
  preset3FontGoogle: "Quicksand",
  get allPresetFontsForLoading(): string[] {
    return [this.preset1FontGoogle, this.preset2FontGoogle, this.preset3FontGoogle];
  },
} as const;

/** The player that opens from an object's audio button. */
export const AudioPopoverSize = { width: 145 };

export function fontWeightOf(font: string): string {
  return font === CanvasFonts.classicFont ? CanvasFonts.classicFontWeight : CanvasFonts.regularFontWeight;
}
