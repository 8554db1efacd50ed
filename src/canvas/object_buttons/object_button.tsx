/*
 * Draws a circle with an icon in its middle and picks its style and picture from two flags. It
 * handles no events: the parent passes the state in and does the pressing.
 */
import type { XY } from "fabric";
import { Image } from "../../design/layout/image";
import type { StyleProp } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { toolButtonStateStyles, toolButtonStyles } from "../styles/tool_button_styles";

interface ObjectButtonProps {
  /** Its diameter. */
  buttonSize: number;
  /** Of its middle. */
  position: XY;
  imageSrc: string;
  /**
   * Used for the active state as well as for hover; without it the picture stays the same.
   */
  imageHoverSrc?: string;
  isHovered?: boolean;
  isActive?: boolean;
  style?: { inactive?: StyleProp; hover?: StyleProp; active?: StyleProp };
}

/** The look of a round button on an object; what is pressed lies around it. */
export function ObjectButton(props: ObjectButtonProps) {
  const { buttonSize, position, imageSrc, imageHoverSrc = imageSrc, isHovered, isActive, style } = props;
  // A button of 40 gets an icon of 18.
  const iconSize = Math.round(0.45 * buttonSize);
  // Hover wins over active, so a button that is both looks hovered. The idle state has no shared
  // style, only the one passed in.
  const state = isHovered
    ? [toolButtonStateStyles.hover, style?.hover]
    : isActive
      ? [toolButtonStateStyles.active, style?.active]
      : style?.inactive;
  return (
    <View
      style={[
        toolButtonStyles.objectButton,
        { width: buttonSize, height: buttonSize, left: position.x, top: position.y },
        state,
      ]}
    >
      <Image
        source={isHovered || isActive ? imageHoverSrc : imageSrc}
        resizeMode="contain"
        style={{ width: iconSize, height: iconSize }}
      />
    </View>
  );
}
