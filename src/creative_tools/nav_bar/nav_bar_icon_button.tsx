/*
 * Draws one icon button of the nav bar and picks its picture, hover and press styles by whether
 * the bar is dark. The caller owns the state and passes it in, and props not named here go on to
 * the image button unchanged.
 */
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { navBarButtonStyles } from "../../design/kit/nav_bar_button_styles";
import type { TestID } from "../../design/layout/test_id";
import { toolButtonStateStyles } from "../../canvas";

interface Props {
  testID: TestID;
  label: string;
  /** In ink, for a dark bar, and while it can't be used. */
  icons: string[];
  instrument: string;
  isLight: boolean;
  isDisabled: boolean;
  /**
   * Left out for a button that is no toggle, which then gets no `aria-pressed`. A selected button
   * loses its blue border while it is disabled.
   */
  isSelected?: boolean;
  onPress: () => void;
}

export function NavBarIconButton({ label, icons, isLight, isSelected, isDisabled, ...props }: Props) {
  // Taken by position: a caller that swaps two pictures still compiles, as the type is a plain
  // list of strings.
  const [dark, light, disabled] = icons;
  const looks = navBarButtonStyles;
  return (
    <ToolImageButton
      {...props}
      accessibilityLabel={label}
      aria-pressed={isSelected}
      isDisabled={isDisabled}
      imageSrc={isLight ? light : dark}
      imageDisabledSrc={disabled}
      imageProps={{ style: looks.icon }}
      style={[looks.default, isSelected && !isDisabled && toolButtonStateStyles.blueBorder]}
      hoverStyle={isLight ? looks.hoverLight : looks.hover}
      activeStyle={isLight ? looks.activeLight : looks.active}
    />
  );
}
