/*
 * Draws a button whose middle lies on the anchor, turned by the anchor's angle in radians, or
 * upright when there is none. It can take the keyboard focus by itself, and it hands its element
 * to the parent as well.
 */
import { useEffect, useImperativeHandle, useRef, type Ref } from "react";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import type { PressEvent } from "../../design/kit/pressable";
import { ImageAssets } from "../../design/pictures/image_assets";
import { toolButtonStateStyles, toolButtonStyles } from "../styles/tool_button_styles";
import type { MenuAnchor } from "./menu_placement";

interface Props {
  anchor: MenuAnchor;
  /** False where the canvas decides when Tab reaches the button. */
  focusable: boolean;
  autoFocus: boolean;
  onPress: (event: PressEvent) => void;
  ref?: Ref<HTMLElement>;
}

/** Opens the menu of the object beside it. */
export function MenuButton({ anchor: { x, y, angle = 0 }, focusable, autoFocus, onPress, ref }: Props) {
  const button = useRef<HTMLDivElement>(null);
  // The effect below needs the element too, so the button keeps its own ref and passes the element
  // on through this handle.
  useImperativeHandle(ref, () => button.current!);
  // Runs on mounting and when autoFocus changes, so drawing again with the same value doesn't pull
  // the focus back. preventScroll keeps the page from jumping to the button.
  useEffect(() => {
    if (autoFocus) button.current!.focus({ preventScroll: true });
  }, [autoFocus]);
  return (
    <ToolImageButton
      ref={button}
      testID=":context-menu-collapsed"
      accessibilityLabel="More Options"
      aria-haspopup="menu"
      imageSrc={ImageAssets.Icons.three_dots_black}
      imageProps={{ style: { width: "60%", height: "60%" } }}
      style={[
        toolButtonStyles.objectButton,
        // Above the buttons of the objects beside it.
        { left: x, top: y, zIndex: 2, transform: `translate(-50%, -50%) rotate(${angle}rad)` },
      ]}
      hoverStyle={toolButtonStateStyles.hover}
      activeStyle={toolButtonStateStyles.active}
      hitSlop={{ top: 10, right: 10, bottom: 10, left: 10 }}
      focusable={focusable}
      onPress={onPress}
      data-label-keep-focused=""
    />
  );
}
