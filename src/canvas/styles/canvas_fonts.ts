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

/** Those that the presets of labels begin with. */
export const LABEL_PRESET_FONTS = [
  CanvasFonts.newspaperFont,
  CanvasFonts.classicFont,
  CanvasFonts.featherFont,
];

/** The player that opens from an object's audio button. */
export const AudioPopoverSize = { width: 145 };

export function fontWeightOf(font: string): string {
  return font === CanvasFonts.classicFont ? CanvasFonts.classicFontWeight : CanvasFonts.regularFontWeight;
}
