/*
 * Draws a frame over an object from its scaled position, size and angle. It lets the pointer
 * through, whatever the passed props say, because pointerEvents comes after them; the passed style
 * comes last and can override the place.
 */
import type { FabricObject } from "fabric";
import { joinClasses } from "../../design/core/join_classes";
import { View, type ViewProps } from "../../design/layout/view";
import { getScaledDimensions } from "../scene/object_geometry";
import styles from "./object_buttons.module.css";

interface ObjectBorderProps extends ViewProps {
  fabricObject: FabricObject;
  hideBorder?: boolean;
}

/** Marks an object, however it is turned. */
export function ObjectBorder({ fabricObject, hideBorder, className, style, ...props }: ObjectBorderProps) {
  // An object that has been taken off its canvas isn't measured and gets a box of zero size at the
  // origin.
  const { x, y, width, height, angle } = fabricObject.canvas
    ? getScaledDimensions(fabricObject)
    : { x: 0, y: 0, width: 0, height: 0, angle: 0 };
  return (
    <View
      {...props}
      pointerEvents="none"
      className={joinClasses(styles.border, hideBorder && styles.hidden, className)}
      style={[{ left: x, top: y, width, height, transform: `rotate(${angle}deg)` }, style]}
    />
  );
}
