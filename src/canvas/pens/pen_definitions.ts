/*
 * Describes the drawing tools in one table, from which the picker takes labels, test ids, tracking
 * names and stroke widths. The drawings and icon sizes are keyed by the same ids, so a new id does
 * not compile until it has an entry in those tables too. A tool with an empty `sizes` gets no size
 * popover.
 */
import type { TestID } from "../../design/layout/test_id";
import { Colors } from "../../design/theme/colors";

export type PenId = "hand" | "pencil" | "pen" | "highlighter" | "glitter_pen" | "eraser" | "pointer";
/**
 * Pencil, pen and highlighter share "default": they differ in widths, colour and alpha alone.
 */
export type PenMode = "select" | "default" | "glitter" | "erase" | "pointer";

interface PenDefinition {
  label: string;
  testID: TestID;
  mode: PenMode;
  /** Stroke widths in screen pixels: a stroke looks equally wide at every zoom. */
  sizes: number[];
  /**
   * One of `sizes`, or null where that list is empty.
   */
  defaultSize: number | null;
  defaultColor: string;
  options: { alpha?: number };
  /** Tracked when the tool's button is pressed. */
  instrument?: string;
}

/**
 * In ascending order, since the size select takes the last as the largest, and no more than five,
 * since it has five names to give.
 */
const WIDE_SIZES = [6, 10, 20, 40, 65];

/** In the order of the row at the bottom of the page. */
export const PEN_DEFINITIONS: Record<PenId, PenDefinition> = {
  hand: {
    label: "Select",
    testID: ":hand-tool",
    mode: "select",
    sizes: [],
    defaultSize: null,
    defaultColor: Colors.black,
    options: {},
  },
  pencil: {
    label: "Pencil",
    testID: ":pencil-tool",
    mode: "default",
    sizes: [1, 2, 3, 4, 5],
    defaultSize: 2,
    defaultColor: Colors.pencilGray,
    options: { alpha: 0.8 },
    instrument: "CreativeTools:Pencil",
  },
  pen: {
    label: "Pen",
    testID: ":pen-tool",
    mode: "default",
    sizes: WIDE_SIZES,
    defaultSize: 6,
    defaultColor: Colors.brightBlue,
    options: {},
    instrument: "CreativeTools:Pen",
  },
  highlighter: {
    label: "Highlighter",
    testID: ":highlighter-tool",
    mode: "default",
    sizes: WIDE_SIZES,
    defaultSize: 20,
    defaultColor: Colors.highlighterYellow,
    options: { alpha: 0.4 },
    instrument: "CreativeTools:Highlighter",
  },
  glitter_pen: {
    label: "Glow Pen",
    testID: ":glitter-pen-tool",
    mode: "glitter",
    sizes: WIDE_SIZES,
    defaultSize: 20,
    defaultColor: Colors.pink,
    options: {},
    instrument: "CreativeTools:GlowPen",
  },
  eraser: {
    label: "Eraser",
    testID: ":eraser-tool",
    mode: "erase",
    sizes: WIDE_SIZES,
    defaultSize: 40,
    defaultColor: Colors.white,
    options: {},
    instrument: "CreativeTools:Eraser",
  },
  pointer: {
    label: "Pointer",
    testID: ":pointer-tool",
    mode: "pointer",
    sizes: [],
    defaultSize: null,
    defaultColor: Colors.black,
    options: {},
  },
};

/**
 * String keys like these keep the order in which they are written, so moving an entry in the table
 * moves the tool in the row.
 */
export const PEN_IDS = Object.keys(PEN_DEFINITIONS) as PenId[];
