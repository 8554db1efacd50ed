/*
 * Draws the button that opens and closes the page drawer. It keeps no state of its own: the open
 * flag, the page text and the press handler come in as props, and the flag picks between an arrow
 * and a pages icon with the text. One side length, looked up for the current size class, sets the
 * height, the radius and the overlap, so the button scales as one piece. It is placed absolutely,
 * so the parent has to be a positioned box.
 */
import { use, type Ref } from "react";
import { Pressable } from "../../design/kit/pressable";
import { Text } from "../../design/kit/text";
import { Image } from "../../design/layout/image";
import { getBestVariantForSize, SizeClassContext } from "../../design/layout/size_class";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";
import { BUTTON_SIZES, toolButtonStateStyles } from "../../canvas";

interface PageDrawerToggleProps {
  buttonRef?: Ref<HTMLDivElement>;
  /** Which page of how many. */
  buttonText: string;
  isMultipageNavOpen: boolean;
  /**
   * Runs on a press in either state. The owner has to flip `isMultipageNavOpen`, as the button
   * only reports the press.
   */
  toggleViewMultipageNav: () => void;
  /** Its `top` is where the middle of the button goes. */
  style?: StyleProp;
}

/** Stands at the edge of the drawer, and stays in view when that is closed. */
export function PageDrawerToggle({
  buttonRef,
  buttonText,
  isMultipageNavOpen: isOpen,
  toggleViewMultipageNav,
  style,
}: PageDrawerToggleProps) {
  const { size } = use(SizeClassContext);
  // As the minimum width it lets the button grow with longer text, while a radius of the full side
  // keeps the ends round. With a side of 40, the open button gets a margin of -20.
  const side = getBestVariantForSize(BUTTON_SIZES.SECONDARY, size)!;
  return (
    <Pressable
      ref={buttonRef}
      testID=":view-multipage-nav"
      accessibilityLabel={isOpen ? "Hide Pages" : `Show pages: ${buttonText}`}
      aria-expanded={isOpen}
      style={[
        styles.button,
        { minWidth: side, height: side, borderRadius: side, paddingInline: isOpen ? 7 : 12 },
        // Half of it lies over the drawer.
        { marginInlineEnd: isOpen ? -side / 2 : 10 },
        style,
      ]}
      hoverStyle={toolButtonStateStyles.hover}
      activeStyle={toolButtonStateStyles.active}
      hitSlop={isOpen ? { top: 10, bottom: 10, left: 20 } : { top: 10, right: 10, bottom: 10, left: 10 }}
      onPress={toggleViewMultipageNav}
    >
      {isOpen ? (
        <Image source={ImageAssets.Icons.arrow_right_black} resizeMode="contain" style={styles.arrow} />
      ) : (
        <>
          <Image source={ImageAssets.Icons.pages_black} resizeMode="contain" style={styles.pages} />
          <Text style={styles.text}>{buttonText}</Text>
        </>
      )}
    </Pressable>
  );
}

/**
 * An `insetInlineEnd` of 100% puts the button just outside the start edge of its parent, and the
 * margin set above then pulls it over that edge or keeps it 10 away.
 */
const styles = StyleSheet.create({
  button: {
    position: "absolute",
    insetInlineEnd: "100%",
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 6,
    transform: "translateY(-50%)",
    backgroundColor: Colors.white,
    boxShadow: "var(--shadowFloat)",
    zIndex: 1,
  },
  arrow: { small: { width: 14, height: 17 }, medium: { width: 18, height: 22 } },
  pages: {
    small: { width: 18, height: 18 },
    medium: { width: 20, height: 20 },
    large: { width: 24, height: 24 },
  },
  text: {
    fontWeight: "bold",
    fontVariantNumeric: "tabular-nums",
    small: { fontSize: 12 },
    medium: { fontSize: 14 },
    large: { fontSize: 16 },
  },
});
