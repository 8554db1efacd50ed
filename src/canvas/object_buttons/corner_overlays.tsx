import type { FabricObject, XY } from "fabric";
import type { ReactNode } from "react";
import {
  averagePosition,
  getAngleOfLine,
  getLength,
  getRotationalRelativeCoords,
  type RelativeCoords,
} from "../scene/geometry_utils";
import styles from "./object_buttons.module.css";

interface CornerOverlaysProps {
  fabricObject: FabricObject;
  topLeft?: ReactNode;
  topRight?: ReactNode;
  center?: ReactNode;
  bottomLeft?: ReactNode;
  bottomRight?: ReactNode;
  /** Corners as one sees them, not as they were before the object was turned. */
  relativeCorner?: boolean;
}

/** Shows things in the corners and the middle of an object. */
export function CornerOverlays({ fabricObject, relativeCorner, center, ...corners }: CornerOverlaysProps) {
  const ownCoords = fabricObject.calcOCoords() as unknown as RelativeCoords;
  const coords = relativeCorner ? getRotationalRelativeCoords(ownCoords, fabricObject.angle) : ownCoords;
  const { tl, tr, bl, br, ml, mr, mt, mb } = coords;
  const middle = averagePosition([ml, mr, mt, mb]);
  return (
    <div className={styles.layer}>
      {corners.topLeft && <Corner box={cornerBox(tl, ml, mt)}>{corners.topLeft}</Corner>}
      {corners.topRight && <Corner box={cornerBox(tr, mr, mt)}>{corners.topRight}</Corner>}
      {center && (
        <div className={styles.centered} style={{ left: middle.x, top: middle.y }}>
          {center}
        </div>
      )}
      {corners.bottomLeft && <Corner box={cornerBox(bl, ml, mb)}>{corners.bottomLeft}</Corner>}
      {corners.bottomRight && <Corner box={cornerBox(br, mr, mb)}>{corners.bottomRight}</Corner>}
    </div>
  );
}

interface CornerBox {
  center: XY;
  width: number;
  height: number;
  angle: number;
}

/** The quarter of an object between a corner and the middles of the two sides that meet there. */
function cornerBox(corner: XY, ...neighbours: [XY, XY]): CornerBox {
  const [flat, steep] = neighbours
    .map((neighbour) => ({ length: getLength(corner, neighbour), angle: slopeBetween(corner, neighbour) }))
    .sort((a, b) => Math.abs(a.angle) - Math.abs(b.angle));
  return {
    center: averagePosition(neighbours),
    width: flat.length,
    height: steep.length,
    angle: flat.angle,
  };
}

/** Degrees between -90 and 90: it doesn't matter from which end one looks. */
function slopeBetween(a: XY, b: XY): number {
  const angle = getAngleOfLine(a, b);
  return Math.abs(angle) > 90 ? angle - 180 * Math.sign(angle) : angle;
}

function Corner({ box, children }: { box: CornerBox; children: ReactNode }) {
  const { center, width, height, angle } = box;
  return (
    <div
      className={styles.centered}
      style={{ left: center.x, top: center.y, width, height, rotate: `${angle}deg` }}
    >
      {children}
    </div>
  );
}
