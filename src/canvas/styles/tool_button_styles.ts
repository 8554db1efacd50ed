import { StyleSheet, type Style } from "../../design/layout/style_sheet";
import { Colors } from "../../design/theme/colors";

/** Diameters of the round buttons on and around the page, in pixels. */
export const BUTTON_SIZES = {
  /** The tool bar. */
  TOP_LEVEL: { small: 48, medium: 50, large: 60 },
  /** Beside the page. */
  SECONDARY: { small: 30, medium: 35, large: 40 },
  /** On an object of the page. */
  OBJECT: { small: 22, medium: 26, large: 30 },
} as const;

const darkGrayShadow: Style = { boxShadow: "0 1px 5px rgb(94 102 118 / 45%)" };
const blueBorder: Style = { border: `2px solid ${Colors.primary}` };
const pressed: Style = { backgroundColor: Colors.mediumGray, borderColor: Colors.border };

const roundButton: Style = {
  ...darkGrayShadow,
  alignItems: "center",
  justifyContent: "center",
  borderRadius: "50%",
  backgroundColor: Colors.white,
};

/** The same width and height in each of the three sizes. */
function squares(sides: { small?: number; medium?: number; large?: number }) {
  return Object.fromEntries(
    Object.entries(sides).map(([size, side]) => [size, { width: side, height: side }]),
  ) as Record<keyof typeof sides, Style>;
}

const { small, medium, large } = squares(BUTTON_SIZES.TOP_LEVEL);

export const toolButtonStyles = StyleSheet.create({
  topLevelButton: { ...roundButton, marginBlock: 15 },
  topLevelButtonSize: {
    small: { ...small, marginBlock: 6 },
    medium,
    // A low laptop has room for the six of a template and the button below them, but not for all of the air.
    large: { ...large, marginBlock: "min(15px, (100dvh - 480px) / 12)" },
  },
  /** Instead of the size above when the editor fills a tablet. */
  fullScreenTabletTopLevelButtonSize: squares({ medium: 56 }),
  topLevelButtonDisabled: { backgroundColor: Colors.lightGray, boxShadow: "none" },
  topLevelButtonIcon: squares({ small: 24, medium: 30 }),
  fullScreenTabletTopLevelButtonIcon: squares({ medium: 20 }),
  hasCaptionButton: blueBorder,
  secondaryButton: { ...roundButton, marginBlock: 0, ...squares(BUTTON_SIZES.SECONDARY) },
  secondaryButtonIcon: squares({ small: 15, medium: 17, large: 20 }),
  /** Its `left` and `top` say where its centre is. */
  objectButton: {
    ...roundButton,
    position: "absolute",
    transform: "translate(-50%, -50%)",
    ...squares(BUTTON_SIZES.OBJECT),
  },
  backgroundImageRotateIcon: {
    objectFit: "contain",
    small: { width: 18, height: 18 },
    medium: { width: 26, height: 26, marginTop: 1 },
    large: { width: 30, height: 30, marginTop: 1 },
  },
});

/** What is added while a button is hovered, pressed or chosen. */
export const toolButtonStateStyles = StyleSheet.create({
  hover: pressed,
  active: pressed,
  darkGrayShadow,
  blueShadow: { ...blueBorder, boxShadow: `0 0 10px ${Colors.transparentBlack30}` },
  blueBorder,
});
