/*
 * Chooses pictures and styles for an exit button and leaves the drawing to `ToolImageButton`.
 * `icon` selects the set of pictures and `foregroundMotif` the shade within it; the same shade
 * selects the styles, so the two change together.
 */
import { ImageAssets } from "../pictures/image_assets";
import type { StyleProp } from "../layout/style_sheet";
import { ToolImageButton, type ToolImageButtonProps } from "./tool_image_button";
import { navBarButtonStyles } from "./nav_bar_button_styles";

interface ToolExitButtonProps extends Omit<
  ToolImageButtonProps,
  "imageSrc" | "imageHoverSrc" | "imageDisabledSrc" | "imageProps" | "testID"
> {
  testID?: ToolImageButtonProps["testID"];
  /** "light" on a dark ground. */
  foregroundMotif?: "light" | (string & {});
  /** "trash" where leaving throws the work away. */
  icon?: "trash" | (string & {});
  iconStyle?: StyleProp;
}

const { Icons } = ImageAssets;
const CROSS = { light: Icons.x_white, dark: Icons.x_black, disabled: Icons.x_disabled };
const BIN = { light: Icons.delete_white, dark: Icons.delete_black, disabled: Icons.delete_disabled };

/** For what the editor and the recorders lay over a page. The console's dialogs have the `CloseButton` of `core`. */
export function ToolExitButton({
  foregroundMotif,
  icon,
  style,
  iconStyle = navBarButtonStyles.icon,
  ...props
}: ToolExitButtonProps) {
  // Any other value, undefined included, means the dark picture and the default styles.
  const isLight = foregroundMotif === "light";
  const pictures = icon === "trash" ? BIN : CROSS;
  const picture = isLight ? pictures.light : pictures.dark;
  const looks = navBarButtonStyles;
  const look = isLight ? looks.defaultLight : looks.default;
  // `testID` and `accessibilityLabel` come before the spread as defaults that a caller may
  // replace. The pictures come after it. Hover gets the same picture as rest, so only the styles
  // answer the pointer.
  return (
    <ToolImageButton
      testID=":exit-button"
      accessibilityLabel="Exit"
      {...props}
      imageSrc={picture}
      imageHoverSrc={picture}
      imageDisabledSrc={pictures.disabled}
      imageProps={{ resizeMode: "contain", style: iconStyle }}
      style={[props.isDisabled ? looks.disabled : look, style]}
      hoverStyle={isLight ? looks.hoverLight : looks.hover}
      activeStyle={isLight ? looks.activeLight : looks.active}
    />
  );
}
