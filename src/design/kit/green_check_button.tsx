/*
 * Presets a `ToolImageButton` as a round check button, with its pictures, label and a style for
 * each state. Callers must give `onPress` and may replace the rest.
 */
import { StyleSheet } from "../layout/style_sheet";
import { ImageAssets } from "../pictures/image_assets";
import { Colors } from "../theme/colors";
import { ToolImageButton, type ToolImageButtonProps } from "./tool_image_button";

type GreenCheckButtonProps = Partial<ToolImageButtonProps> & Pick<ToolImageButtonProps, "onPress">;

/**
 * Repeated in each state's style, so the shape stays whichever of them is applied.
 */
const round = {
  alignItems: "center",
  justifyContent: "center",
  minWidth: 48,
  minHeight: 48,
  padding: 5,
  borderRadius: 100,
};

const styles = StyleSheet.create({
  button: { ...round, backgroundColor: Colors.secondary },
  pressed: { ...round, backgroundColor: Colors.secondaryDark },
  disabled: { ...round, backgroundColor: Colors.transparent },
  icon: {
    small: { width: 30, height: 30 },
    medium: { width: 35, height: 35 },
    large: { width: 40, height: 40 },
  },
});

/** Saves the work and moves on. */
export function GreenCheckButton(props: GreenCheckButtonProps) {
  // The caller's props come last and replace whole defaults: a `style` given there is used instead
  // of `styles.button`, not merged with it.
  return (
    <ToolImageButton
      testID=":green-check"
      accessibilityLabel="Save and go to next screen"
      imageSrc={ImageAssets.Icons.check_white}
      imageDisabledSrc={ImageAssets.Icons.check_disabled}
      imageProps={{ resizeMode: "contain", style: styles.icon }}
      style={styles.button}
      hoverStyle={styles.pressed}
      activeStyle={styles.pressed}
      disabledStyle={styles.disabled}
      {...props}
    />
  );
}
