import type { XY } from "fabric";

/** The box around the origin in which an object draws itself. */
export function traceCentredBox(
  context: CanvasRenderingContext2D,
  width: number,
  height: number,
  radius: number,
): void {
  const [x, y] = [width / 2, height / 2];
  const corners = [
    { x: -x, y: -y },
    { x, y: -y },
    { x, y },
    { x: -x, y },
  ];
  traceBox(context, corners, radius);
}

/** Cuts the corners by curves that begin and end `radius` from them. */
function traceBox(context: CanvasRenderingContext2D, corners: XY[], radius: number): void {
  context.beginPath();
  corners.forEach((corner, index) => {
    const before = towards(corner, corners[(index + 3) % 4], radius);
    const after = towards(corner, corners[(index + 1) % 4], radius);
    context.lineTo(before.x, before.y);
    context.quadraticCurveTo(corner.x, corner.y, after.x, after.y);
  });
  context.closePath();
}

function towards(from: XY, to: XY, distance: number): XY {
  const length = Math.hypot(to.x - from.x, to.y - from.y);
  const share = length ? distance / length : 0;
  return { x: from.x + (to.x - from.x) * share, y: from.y + (to.y - from.y) * share };
}
