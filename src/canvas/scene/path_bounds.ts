import { Path, util, type TSimplePathData } from "fabric";
import { extendMethod } from "./extend_method";

type Curve = [kind: string, x1: number, y1: number, x2: number, y2: number];

/**
 * The library looks for the outermost point of each curve of a stroke. But a curve stays among its points, so only one
 * that has a point beyond the ends of all needs that: a page opens sooner.
 */
export function customPathBounds(): void {
  extendMethod(
    Path,
    "_calcBoundsFromPath",
    (original) =>
      function (this: Path) {
        const [start, ...lines] = this.path;
        const isStroke = start?.[0] === "M" && lines.length && lines.every(([kind]) => "LQC".includes(kind));
        return isStroke ? boundsOfStroke(this.path) : (original.call(this) as unknown);
      },
  );
}

function boundsOfStroke(path: TSimplePathData) {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  const reach = (x: number, y: number) => {
    left = Math.min(left, x);
    top = Math.min(top, y);
    right = Math.max(right, x);
    bottom = Math.max(bottom, y);
  };
  const isBeyond = (x: number, y: number) => x < left || x > right || y < top || y > bottom;
  for (const command of path) reach(...endOf(command));
  path.forEach((command, index) => {
    const [kind, x1, y1, x2, y2] = command as Curve;
    if (kind === "M" || kind === "L") return;
    // To the library one bend is two in the same place.
    const [x, y] = kind === "Q" ? [x1, y1] : [x2, y2];
    if (!isBeyond(x1, y1) && !isBeyond(x, y)) return;
    const corners = util.getBoundsOfCurve(...endOf(path[index - 1]!), x1, y1, x, y, ...endOf(command));
    for (const corner of corners) reach(corner.x, corner.y);
  });
  return { left, top, width: right - left, height: bottom - top };
}

function endOf(command: TSimplePathData[number]): [x: number, y: number] {
  return command.slice(-2) as [number, number];
}
