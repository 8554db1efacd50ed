/**
 * Supplies the stops of the colour bar: its gradient, the colour computed at a height and the name
 * spoken for it come from this one list. Colours are mixed between neighbouring entries, with the
 * first at the top and the last at the bottom, while names cut the bar into equal stretches, one
 * per entry. With 42 entries on a bar of 420 pixels a name holds for 10 pixels, and stops lie
 * about 10.2 pixels apart. Adding or removing an entry therefore moves the others along the bar.
 */
interface NamedColor {
  /** Spoken by screen readers, and tracked. */
  name: string;
  /**
   * Read by position when colours are mixed, and joined with blanks for the gradient. Equal
   * neighbours, as the two whites are, give a stretch in which the mix stays that colour.
   */
  rgb: readonly [red: number, green: number, blue: number];
}

/**
 * From top to bottom. The names are as they were always tracked, so one keeps its blank at the end, and some stand for
 * a wide stretch of shades.
 */
export const COLOR_SLIDER_COLORS: readonly NamedColor[] = [
  { name: "bright yellow", rgb: [245, 255, 18] },
  { name: "light yellow", rgb: [244, 231, 150] },
  { name: "yellow", rgb: [245, 223, 83] },
  { name: "yellow-orange", rgb: [245, 181, 18] },
  { name: "orange", rgb: [251, 139, 40] },
  { name: "brick orange", rgb: [221, 104, 64] },
  { name: "coral", rgb: [255, 145, 117] },
  { name: "hot orange", rgb: [255, 77, 28] },
  { name: "salmon", rgb: [255, 86, 110] },
  { name: "red", rgb: [213, 1, 1] },
  { name: "sunset red", rgb: [199, 41, 98] },
  { name: "pink heart", rgb: [251, 59, 215] },
  { name: "pink", rgb: [249, 143, 229] },
  { name: "light rose", rgb: [240, 192, 199] },
  { name: "lavender", rgb: [193, 190, 236] },
  { name: "light purple", rgb: [173, 120, 254] },
  { name: "purple", rgb: [143, 3, 255] },
  { name: "deep purple", rgb: [62, 12, 82] },
  { name: "galaxy purple dark", rgb: [14, 14, 86] },
  { name: "ocean blue dark", rgb: [0, 75, 122] },
  { name: "blue", rgb: [5, 63, 195] },
  { name: "sky blue", rgb: [59, 181, 255] },
  { name: "light blue ", rgb: [134, 213, 236] },
  { name: "ocean blue light", rgb: [124, 231, 232] },
  { name: "light blue", rgb: [188, 232, 241] },
  { name: "light green", rgb: [213, 243, 208] },
  { name: "lime green", rgb: [120, 240, 41] },
  { name: "green", rgb: [117, 210, 101] },
  { name: "dark green", rgb: [67, 118, 87] },
  { name: "forest greyish green", rgb: [70, 80, 60] },
  { name: "burgundy", rgb: [89, 30, 52] },
  { name: "bark brown", rgb: [149, 96, 53] },
  { name: "dark orangey peach", rgb: [198, 120, 86] },
  { name: "tan", rgb: [219, 186, 153] },
  { name: "light peach", rgb: [255, 223, 196] },
  { name: "white", rgb: [255, 255, 255] },
  { name: "white", rgb: [255, 255, 255] },
  { name: "gray", rgb: [230, 234, 237] },
  { name: "gray", rgb: [184, 200, 218] },
  { name: "gray", rgb: [146, 161, 178] },
  { name: "charcoal", rgb: [51, 51, 51] },
  { name: "black", rgb: [6, 8, 8] },
];
