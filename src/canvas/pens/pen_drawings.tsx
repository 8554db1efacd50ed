/*
 * Draws the tools as SVG paths, in units of their own. The icon calls `draw` with a colour and
 * shows the result in a view box that is centred on x = 0, starts at y = 0 and is as tall as the
 * icon's proportions ask. Later paths cover earlier ones, so their order matters.
 */
import type { ReactNode } from "react";
import type { PenId } from "./pen_definitions";

// Each tool stands upright around x = 0 with its point at y = 0, and goes on below the edge of the screen.
const LINE = "#5e6676";
const LIGHT = "#f0f4f8";
const METAL = "#b8c1cc";
/**
 * Has to exceed the tallest view box, or the tool would end in sight. The hand on small screens
 * needs most: 35 * 120 / 25 = 168 units.
 */
const END = 300;

interface PenDrawing {
  /** The width that is drawn on, in which the tool stands. */
  width: number;
  /** `fill` colours the parts that show the colour one draws with. */
  draw: (fill: string) => ReactNode;
}

/**
 * Half of the stroke, 0.55, falls outside the path, which is why the pencil starts at y = 0.5 and
 * not at 0.
 */
const outlined = { stroke: LINE, strokeWidth: 1.1, strokeLinejoin: "round" } as const;

export const PEN_DRAWINGS: Record<PenId, PenDrawing> = {
  hand: {
    width: 35,
    draw: (fill) => (
      <>
        <path
          {...outlined}
          fill={fill}
          d="M-9 45V4.7a4.7 4.7 0 0 1 9.4 0v23.4c2.4-1 4.6-.3 5.4 1.6 3.6-.7 6.1.9 6.1 4v15.8c0 6.5-2.8 9.5-4.4 17.5h-14.5C-8.6 60-15.4 54-15.4 46.5c0-4.6 3.7-5.4 6.4-1.5Z"
        />
        <path stroke="#fff" strokeWidth="1.4" strokeLinecap="round" d="M.2 28.7v8.7M5.4 31.2v7" />
        <path {...outlined} fill={LIGHT} d={`M-10.5 67h21V${END}h-21Z`} />
      </>
    ),
  },
  pencil: {
    width: 29,
    // The lead has the same slope as the wooden cone (3.7 to 9.7 and 10.3 to 27), so their edges
    // coincide. Change one together with the other.
    draw: (fill) => (
      <>
        <path {...outlined} fill="#f3d9b1" d="M0 .5 10.3 27.5h-20.6Z" />
        <path fill={fill} stroke={LINE} strokeWidth=".4" d="M0 .5 3.7 10.2h-7.4Z" />
        <path {...outlined} fill={LIGHT} d={`M-10.3 27.5h20.6V${END}h-20.6Z`} />
        <path stroke={METAL} d={`M-3.3 28V${END}M3.3 28V${END}`} />
        <path fill={fill} d="M-10.3 41.5h20.6v7.2h-20.6ZM-10.3 86h20.6v7.2h-20.6Z" />
      </>
    ),
  },
  pen: {
    width: 29,
    draw: (fill) => (
      <>
        <path {...outlined} fill={METAL} d="M-6 22.5C-4.4 11-4.3.6 0 .6S4.4 11 6 22.5Z" />
        <path {...outlined} fill={fill} d={`M-7.9 22.5H7.9L10.3 36V${END}h-20.6V36Z`} />
        <path fill="#fff" opacity=".55" d="M-6 41.5h3.5v51h-3.5Z" />
      </>
    ),
  },
  highlighter: {
    width: 29,
    // The coloured part of the barrel ends half a unit inside the light one on either side, which
    // leaves the outline beneath it visible.
    draw: (fill) => (
      <>
        <path {...outlined} fill={fill} d="M-6.2 8.5 6.2.8v17.5H-6.2Z" />
        <path {...outlined} fill={METAL} d="M-7.8 18.3H7.8v12.2H-7.8Z" />
        <path {...outlined} fill={LIGHT} d={`M-7.8 30.5H7.8L11.3 41V${END}h-22.6V41Z`} />
        <path fill={fill} d={`M-10.8 51h21.6V${END}h-21.6Z`} />
      </>
    ),
  },
  glitter_pen: {
    width: 29,
    // The stars lie between y = 46 and 66.9, within the coloured band that ends at 70.2, and must
    // come after it to be seen.
    draw: (fill) => (
      <>
        <path {...outlined} fill={fill} d="M-4.5 21V9C-4.5 4-2.5.6 0 .6S4.5 4 4.5 9v12Z" />
        <path {...outlined} fill={LIGHT} d={`M-6.8 20.7H6.8L10.3 31V${END}h-20.6V31Z`} />
        <path fill={fill} d="M-9.8 41.5H9.8v28.7H-9.8Z" />
        <path
          fill="#fff"
          d="M0 46q1.2 5.4 6.6 6.6Q1.2 53.8 0 59.2q-1.2-5.4-6.6-6.6Q-1.2 51.4 0 46ZM5.8 60.5q.6 2.6 3.2 3.2-2.6.6-3.2 3.2-.6-2.6-3.2-3.2 2.6-.6 3.2-3.2Z"
        />
      </>
    ),
  },
  eraser: {
    width: 29,
    // The coloured sleeve begins at 32.7, just above the end of the rubber at 33, and so covers
    // the seam.
    draw: (fill) => (
      <>
        <path {...outlined} fill="#f7e3e6" d="M-10.3 33V9.6A9 9 0 0 1-1.3.6h2.6a9 9 0 0 1 9 9V33Z" />
        <path {...outlined} fill={fill} d={`M-11.3 32.7h22.6V${END}h-22.6Z`} />
        <path stroke="#fff" strokeWidth="2.6" d="M-11.3 43h22.6M-11.3 50h22.6" />
      </>
    ),
  },
  pointer: {
    width: 33,
    // The head comes after the collar and hides its upper end: the collar starts at y = 20, the
    // notch of the head lies at 24.3.
    draw: (fill) => (
      <>
        <path {...outlined} fill={LIGHT} d={`M-4.5 36h9V${END}h-9Z`} />
        <path {...outlined} fill={METAL} d="M-3 20h6v16h-6Z" />
        <path {...outlined} fill={fill} d="M0 .8 12.5 29.5 0 24.3-12.5 29.5Z" />
        <path fill={fill} d="M-4 48h8v7.2h-8Z" />
      </>
    ),
  },
};
