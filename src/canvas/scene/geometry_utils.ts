import type { TCornerPoint, XY } from "fabric";

// Angles are in degrees and run clockwise, as y grows downwards.

const toRadians = (degrees: number): number => (degrees * Math.PI) / 180;

export interface RelativeCoords {
  tl: XY;
  tr: XY;
  bl: XY;
  br: XY;
  ml: XY;
  mr: XY;
  mt: XY;
  mb: XY;
}

export function averagePosition(points: XY[]): XY {
  const sum = addComponentVectors(points);
  return { x: sum.x / points.length, y: sum.y / points.length };
}

export function getLength(p1: XY, p2: XY): number {
  return Math.hypot(p2.x - p1.x, p2.y - p1.y);
}

export function getAngleOfLine(p1: XY, p2: XY): number {
  return (Math.atan2(p2.y - p1.y, p2.x - p1.x) * 180) / Math.PI;
}

export function getXYComponents(length: number, angle: number): XY {
  return { x: length * Math.cos(toRadians(angle)), y: length * Math.sin(toRadians(angle)) };
}

export function addComponentVectors(vectors: XY[]): XY {
  return vectors.reduce((sum, { x, y }) => ({ x: sum.x + x, y: sum.y + y }), { x: 0, y: 0 });
}

export function rotatePointAroundCenter(point: XY, center: XY, angle: number): XY {
  const [x, y] = [point.x - center.x, point.y - center.y];
  const [cos, sin] = [Math.cos(toRadians(angle)), Math.sin(toRadians(angle))];
  return { x: center.x + x * cos - y * sin, y: center.y + x * sin + y * cos };
}

export function calculateRectangularCoordsAroundCenter(
  center: XY,
  width: number,
  height: number,
  angle: number,
): Pick<RelativeCoords, "tl" | "tr" | "bl" | "br"> {
  const corner = (x: number, y: number) =>
    rotatePointAroundCenter({ x: center.x + (x * width) / 2, y: center.y + (y * height) / 2 }, center, angle);
  return { tl: corner(-1, -1), tr: corner(1, -1), bl: corner(-1, 1), br: corner(1, 1) };
}

/**
 * The corners of a turned object named as a viewer sees them: its own top left corner is at the top right once it was
 * turned by 90 degrees. The side from `tl` to `tr` never slopes by more than 45 degrees.
 */
export function getRotationalRelativeCoords(
  {
    tl,
    tr,
    br,
    bl,
  }: Pick<TCornerPoint, "tl" | "tr" | "bl" | "br"> | Pick<RelativeCoords, "tl" | "tr" | "bl" | "br">,
  angle: number,
): RelativeCoords {
  const quarterTurns = ((Math.round(angle / 90) % 4) + 4) % 4;
  const clockwise = [tl, tr, br, bl];
  const [topLeft, topRight, bottomRight, bottomLeft] = clockwise.map(
    (_, index) => clockwise[(index - quarterTurns + 4) % 4],
  );
  return {
    tl: topLeft,
    tr: topRight,
    bl: bottomLeft,
    br: bottomRight,
    ml: averagePosition([topLeft, bottomLeft]),
    mr: averagePosition([topRight, bottomRight]),
    mt: averagePosition([topLeft, topRight]),
    mb: averagePosition([bottomLeft, bottomRight]),
  };
}
