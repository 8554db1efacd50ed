import { StyleSheet } from "../layout/style_sheet";
import { Colors } from "../theme/colors";

const square = {
  alignItems: "center",
  justifyContent: "center",
  minWidth: 48,
  minHeight: 48,
  borderRadius: 6,
};

/** For buttons in a `NavBar`. Those that end in "Light" are for a dark bar. */
export const navBarButtonStyles = StyleSheet.create({
  default: square,
  defaultLight: square,
  hover: { ...square, backgroundColor: Colors.lightGray },
  hoverLight: { ...square, backgroundColor: Colors.transparentWhite20 },
  active: { ...square, backgroundColor: Colors.border },
  activeLight: { ...square, backgroundColor: Colors.transparentWhite30 },
  disabled: square,
  icon: { width: 24, height: 24, large: { width: 28, height: 28 } },
});
