/*
 * Holds the text and button looks that the kit shares, as sets to be combined. In each set
 * `default` carries the common shape or font, and the rest mostly add colour. `primary` has a
 * border of 2px and `gray` one of 1px, so with equal content a gray button is 2px smaller each
 * way.
 */
import { StyleSheet } from "../layout/style_sheet";
import { Colors } from "../theme/colors";

/**
 * Entries such as `danger` name only a colour: without `default` they set neither font nor size.
 */
export const TextStyles = StyleSheet.create({
  default: {
    color: Colors.black,
    fontFamily: "Nunito",
    small: { fontSize: 14 },
    medium: { fontSize: 16 },
    large: { fontSize: 18 },
  },
  connected: { color: Colors.success },
  white: { color: Colors.white },
  disabled: { color: Colors.textDisabled },
  danger: { color: Colors.alert },
  navBarHeaderText: { fontSize: 32, fontWeight: "bold", textAlign: "center" },
  link: { color: Colors.primary, textDecorationLine: "underline", fontWeight: "bold" },
  linkActive: { color: Colors.primaryDark },
});

/** Stack `default` with a colour, and both with their hover forms for the `hoverStyle`. */
export const ButtonStyles = StyleSheet.create({
  default: { padding: 10, alignItems: "center", justifyContent: "center", borderRadius: 6 },
  primary: { backgroundColor: Colors.primary, border: `2px solid ${Colors.primary}` },
  primaryHover: { backgroundColor: Colors.primaryDark, border: `2px solid ${Colors.primaryDark}` },
  gray: { backgroundColor: Colors.white, border: `1px solid ${Colors.border}` },
  grayHover: { backgroundColor: Colors.mediumGray },
});
