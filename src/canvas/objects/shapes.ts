/*
 * Holds the table of shapes that can be picked, with the size, colour and resizing rules of each.
 * Every row goes through one helper, which adds the drawing's address and a style preset to what
 * the row states. Related rows spread the same set of details, so that they resize and turn alike.
 * The builder in shape_utils reads a row by its id, and some ids lead it to a class instead of the
 * drawing.
 */
import { Colors } from "../../design/theme/colors";
import { shapeDrawing } from "../shapes/shape_drawings";
import { ShapePresetIdentifiers, type ShapePresetIdentifier } from "../styles/style_preset";

/** A row of the shape picker. */
export interface ShapeDescriptor {
  /** Saved with each shape made from the row. */
  id: string;
  label: string;
  /** The address of the drawing. */
  src: string;
  /**
   * The shape is scaled to this when it is made. With no height beside it, as for the heart, the
   * drawing's proportions decide the height.
   */
  width?: number;
  height?: number;
  defaultColor: string;
  /**
   * Works only together with defaultColor: the builder makes the row's own preset from the two.
   */
  defaultPresetIdentifier: ShapePresetIdentifier;
  /** Stays in proportion when it is resized. */
  lockNonUniformScaling?: boolean;
  /** Degrees: it turns in these steps. */
  snapAngle?: number;
  /** Of a block behind the drawing, which keeps its colour. */
  backgroundColor?: string;
  /** Slow to draw. */
  isComplexShape?: boolean;
}

/**
 * Leaves out what the helper takes as arguments or derives, so details can't replace an id or
 * address.
 */
type Details = Partial<Omit<ShapeDescriptor, "id" | "label" | "src" | "defaultColor">>;

/** Pattern blocks share this side, so that they fit together. */
const BLOCK = 100;
/** The side of a counter for ones; ten make a counter for tens. */
const UNIT = 32;

const BLUE = Colors.brightBlue;
const SKY = "rgba(134, 213, 236, 1.0)";

const uniform: Details = { lockNonUniformScaling: true };
/**
 * The corners of a square and an equilateral triangle, 90 and 60 degrees, are multiples of 30, so
 * blocks turned in these steps can meet edge to edge.
 */
const patternBlock: Details = { ...uniform, snapAngle: 30 };
/**
 * Counters keep their proportions but have no snapAngle, so they aren't held to steps when turned.
 */
const counter: Details = { ...uniform, backgroundColor: Colors.white };

/**
 * The table is built as the module loads. It may call the helpers declared below it because
 * function declarations are hoisted, but the constants it uses must stay above it. Ids are saved
 * with shapes and also find the drawings, so renaming one, even one with a space in it, cuts the
 * tie to shapes already saved. The counters measure 32 by 32, 32 by 320 and 320 by 320, so ten of
 * one cover the next.
 */
export const SHAPES: ShapeDescriptor[] = [
  shape("arrow", "Arrow", BLUE, { width: 150, height: 100 }),
  shape("curved-arrow", "Curved Arrow", BLUE, { width: 125, height: 125 }),
  shape("line", "Line", BLUE, { width: 400, height: 36 }),
  shape("curved-line", "Curved Line", BLUE, { width: 125, height: 125 }),
  shape("heart", "Heart", "rgba(251, 59, 215, 1.0)", { width: 150 }),
  shape("star", "Star", "rgba(243, 216, 60, 1.0)", { width: 150 }),
  shape("comment", "Comment", SKY, { width: 300, height: 300 }),
  shape("thought-bubble", "Thought Bubble", SKY, { width: 300, height: 300 }),
  shape("circle", "Circle", BLUE, { width: 250, height: 250 }),
  shape("rounded-rect", "Rounded Rectangle", BLUE, { width: 250, height: 250 }),
  shape("right-triangle", "Right Triangle", BLUE, { width: 150, height: 150 }),
  shape("acute triangle", "Acute Triangle", BLUE, { width: 150, height: 150 }),
  shape("obtuse triangle", "Obtuse Triangle", BLUE, { width: 150, height: 150 }),
  shape("rectangle", "Rectangle", BLUE, { width: 150, height: 150 }),
  shape("square", "Square", "rgba(251, 139, 40, 1.0)", { ...patternBlock, width: BLOCK }),
  shape("triangle", "Triangle", "rgba(117, 210, 101, 1.0)", { ...patternBlock, width: BLOCK }),
  shape("rhombus", "Rhombus", "rgba(5, 63, 195, 1.0)", { ...patternBlock, width: BLOCK * (1 + sin(30)) }),
  shape("half-hexagon", "Half Hexagon", Colors.red, { ...patternBlock, width: 2 * BLOCK }),
  shape("hexagon", "Hexagon", "rgba(245, 223, 83, 1.0)", { ...patternBlock, width: 2 * BLOCK }),
  shape("narrow-rhombus", "Narrow Rhombus", "rgba(219, 186, 153, 1.0)", {
    ...patternBlock,
    width: 2 * BLOCK * sin(75),
  }),
  shape("ones", "Ones Counter", "rgba(243, 216, 60, 1)", { ...counter, width: UNIT, height: UNIT }),
  shape("tens", "Tens Counter", "rgba(72, 149, 76, 1)", { ...counter, width: UNIT, height: 10 * UNIT }),
  shape("hundreds", "Hundreds Counter", "rgba(5, 149, 209, 1)", {
    ...counter,
    width: 10 * UNIT,
    height: 10 * UNIT,
    isComplexShape: true,
  }),
  shape("add", "Add", BLUE, { ...uniform, width: 80 }),
  shape("subtract", "Subtract", BLUE, { ...uniform, width: 80 }),
  shape("multiply", "Multiply", BLUE, { ...uniform, width: 80 }),
  shape("divide", "Divide", BLUE, { ...uniform, width: 80 }),
  shape("equals", "Equals", BLUE, { ...uniform, width: 80 }),
  shape("treble", "Treble Clef", Colors.black, { width: 40 }),
  shape("bass", "Bass Clef", Colors.black, { width: 40 }),
];

function shape(id: string, label: string, defaultColor: string, details: Details): ShapeDescriptor {
  const defaultPresetIdentifier = ShapePresetIdentifiers.PRESET_3;
  // The details come last, so a row that names its own defaultPresetIdentifier would win over
  // PRESET_3.
  return { id, label, src: shapeDrawing(id), defaultColor, defaultPresetIdentifier, ...details };
}

/**
 * Takes degrees, for the widths of slanted blocks. With sides of 100, the rhombus is 100 * (1 +
 * 0.5) = 150 wide, and the narrow one 200 * 0.966, about 193, which is the long diagonal when its
 * sharp corners have 30 degrees.
 */
function sin(degrees: number): number {
  return Math.sin((degrees * Math.PI) / 180);
}
