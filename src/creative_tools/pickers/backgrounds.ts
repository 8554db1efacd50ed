/*
 * Defines the backgrounds that a page can have, as one ordered list of plain data. Three small
 * builders fill in the kind and bring their arguments into the shape which that kind needs. The
 * picker reads the list from first to last and passes value and kind on to the canvas together.
 */
import { ImageAssets } from "../../design/pictures/image_assets";

/**
 * The offset is a fraction of the way down, from 0 at the top to 1 at the bottom.
 */
interface ColorStop {
  color: string;
  offset: number;
}

/**
 * The kind decides the type of value and whether there is an icon, so check it before reading
 * either. Labels must differ across all kinds, because the picker uses them as React keys.
 */
export type BackgroundOption =
  | { label: string; kind: "color"; value: string }
  /** From top to bottom. */
  | { label: string; kind: "gradient"; value: ColorStop[]; icon: string }
  /** A picture that is repeated. */
  | { label: string; kind: "pattern"; value: string; icon: string };

const color = (label: string, value: string): BackgroundOption => ({ label, kind: "color", value });

/**
 * Takes the stops as pairs to keep the list below short. Ocean's ["#7CE7E8", 0] and ["#004B7A", 1]
 * become { color: "#7CE7E8", offset: 0 } and { color: "#004B7A", offset: 1 }, in the order given.
 */
const gradient = (
  label: string,
  icon: string,
  ...stops: [color: string, offset: number][]
): BackgroundOption => ({
  label,
  kind: "gradient",
  icon,
  value: stops.map(([stop, offset]) => ({ color: stop, offset })),
});

/**
 * Here the icon comes last, whereas gradient takes it second. Value and icon are both strings, so
 * the type checker won't notice if they are swapped.
 */
const pattern = (label: string, value: string, icon: string): BackgroundOption => ({
  label,
  kind: "pattern",
  value,
  icon,
});

const { Backgrounds } = ImageAssets;

/** What a page can be made of, in the order of the picker. */
export const BACKGROUND_OPTIONS: readonly BackgroundOption[] = [
  color("White", "#ffffff"),
  color("Faded Blue", "#BCE8F1"),
  color("Blue", "#3BB5FF"),
  color("Deep Blue", "#004B7A"),
  color("Faded Green", "#D5F3D0"),
  color("Green", "#00884F"),
  color("Deep Green", "#437657"),
  color("Faded Yellow", "#F4E796"),
  color("Yellow Orange", "#F5B512"),
  color("Deep Orange", "#DD6840"),
  color("Faded Red", "#F0C0C7"),
  color("Hot Pink", "#EE69D6"),
  color("Deep Red", "#C72962"),
  color("Faded Purple", "#C1BEEC"),
  color("Mid Purple", "#AD78FE"),
  color("Deep Purple", "#3E0C52"),
  color("Faded Grey", "#E4E8EB"),
  color("Black", "#333333"),
  gradient("Galaxy", Backgrounds.galaxy_gradient_icon, ["#0E0E56", 0], ["#804F89", 1]),
  gradient("Ocean", Backgrounds.ocean_gradient_icon, ["#7CE7E8", 0], ["#004B7A", 1]),
  gradient("Calm", Backgrounds.calm_gradient_icon, ["#F1EC82", 0], ["#91D8DE", 1]),
  gradient("Sunset", Backgrounds.sunset_gradient_icon, ["#C72962", 0], ["#FDE150", 1]),
  gradient("Peach", Backgrounds.peach_gradient_icon, ["#FFF6B7", 0], ["#F6416C", 1]),
  gradient(
    "Rainbow",
    Backgrounds.rainbow_gradient_icon,
    ["#F03643", 0.16],
    ["#FEA300", 0.32],
    ["#F2E323", 0.44],
    ["#69EA61", 0.6],
    ["#30B2C3", 0.76],
    ["#6046A3", 0.92],
  ),
  pattern("Lines", Backgrounds.lines, Backgrounds.lines_icon),
  pattern("Graph Paper", Backgrounds.graph_paper, Backgrounds.graph_paper_icon),
  pattern("Handwriting Paper", Backgrounds.handwriting_paper, Backgrounds.handwriting_paper_icon),
  pattern("Dots", Backgrounds.dots, Backgrounds.dots_icon),
  pattern("Music Staff Paper", Backgrounds.music, Backgrounds.music_icon),
];
