/*
 * Opens a modal box with a title, an optional drawing, a body and up to two buttons. `show` and
 * `danger` differ only in the look they hand to `open`, which colours the primary button. `open`
 * gives `openLayer` a function that draws the box, and receives from it the `close` that the exit
 * button, a press outside and both buttons share. The promise carries no value, so what was chosen
 * is known only from the `onPress` that ran.
 */
import type { ReactNode } from "react";
import { t } from "../../strings";
import { Image } from "../layout/image";
import { LayoutSizeProvider } from "../layout/layout_size_provider";
import { StyleSheet } from "../layout/style_sheet";
import type { TestID } from "../layout/test_id";
import { View } from "../layout/view";
import { openLayer } from "../dialogs/open_dialog";
import { Overlay } from "../overlays/dom_overlay";
import { Colors } from "../theme/colors";
import { ToolExitButton } from "./tool_exit_button";
import { Pressable } from "./pressable";
import { Text } from "./text";

interface ImageModalButton {
  /** Runs when the dialog has closed. */
  onPress: () => void;
  /**
   * Left empty on the primary button, it becomes the common OK title; a secondary button shows it
   * as it is.
   */
  text: string;
  testID: TestID;
  iconSource?: string;
  /**
   * Handed with `eventProperties` to `Pressable`, which records the event after `onPress` has
   * returned.
   */
  instrument?: string;
  eventProperties?: Record<string, unknown>;
}

/**
 * Positions matter, as both ways to open pass these on unchanged. To show only a secondary button,
 * give null for the primary one.
 */
type ModalArguments = [
  title: ReactNode,
  /** An address; empty for none. */
  image: string,
  body: ReactNode,
  primaryButton?: ImageModalButton | null,
  secondaryButton?: ImageModalButton | null,
];

/** A question or a piece of news with a drawing. Resolves when it is closed. */
export const ImageModal = {
  show: (...content: ModalArguments): Promise<void> => open(content, "primary"),
  danger: (...content: ModalArguments): Promise<void> => open(content, "danger"),
};

function open(
  [title, image, body, primaryButton, secondaryButton]: ModalArguments,
  look: "primary" | "danger",
): Promise<void> {
  return openLayer((close) => {
    // The colour name picks two styles: "danger" takes `danger` and `dangerHover`. A new name
    // therefore needs both entries in `styles`. Labels turn white on all but the secondary button,
    // whose background is white.
    const button = (content: ImageModalButton, colors: "primary" | "danger" | "secondary") => (
      <Pressable
        testID={content.testID}
        style={[styles.button, styles[colors]]}
        hoverStyle={styles[`${colors}Hover`]}
        activeStyle={styles[`${colors}Hover`]}
        instrument={content.instrument}
        eventProperties={content.eventProperties}
        onPress={() => {
          // Closing comes first, so a handler that opens another layer does so after this one was
          // told to go, and one that throws doesn't leave the box open.
          close();
          content.onPress();
        }}
      >
        {content.iconSource && <Image source={content.iconSource} resizeMode="contain" style={styles.icon} />}
        <Text style={[styles.label, colors !== "secondary" && styles.labelOnColor]}>{content.text}</Text>
      </Pressable>
    );
    // The header ends in an empty side that balances the one with the exit button, which keeps the
    // title in the middle. The title's id must match the overlay's `aria-labelledby`, or the
    // dialog loses its name. The secondary button is drawn first, so it stands above the primary
    // one where the buttons are stacked.
    return (
      <Overlay onOutsideClick={() => close()} aria-labelledby="image-modal-title">
        <LayoutSizeProvider style={styles.window}>
          <View style={styles.box}>
            <View style={styles.header}>
              <View style={styles.side}>
                <ToolExitButton onPress={() => close()} />
              </View>
              <Text accessibilityRole="heading" aria-level={2} id="image-modal-title" style={styles.title}>
                {title}
              </Text>
              <View style={styles.side} />
            </View>
            {image && <Image source={image} resizeMode="contain" style={styles.image} />}
            <Text style={styles.body}>{body}</Text>
            <View style={styles.buttons}>
              {secondaryButton && button(secondaryButton, "secondary")}
              {primaryButton &&
                button(
                  {
                    ...primaryButton,
                    text: primaryButton.text || t("common:okButtonTitle"),
                    testID: primaryButton.testID || ":ok-button",
                  },
                  look,
                )}
            </View>
          </View>
        </LayoutSizeProvider>
      </Overlay>
    );
  });
}

/**
 * The border takes the colour of the fill, so filled buttons keep the same 1px border as the
 * secondary one and the same size. It must stand above `styles`, which calls it while the module
 * loads.
 */
const filled = (color: string) => ({ backgroundColor: color, borderColor: color });

/**
 * `open` reads these only when a modal is drawn, so they may stand below it.
 */
const styles = StyleSheet.create({
  /** Presses beside the box go to the overlay, which closes. */
  window: { alignItems: "center", justifyContent: "center", pointerEvents: "none" },
  box: {
    maxHeight: "100%",
    overflow: "auto",
    alignItems: "center",
    padding: 12,
    borderRadius: 8,
    backgroundColor: Colors.white,
    boxShadow: `0 0 50px ${Colors.transparentBlack50}`,
    pointerEvents: "auto",
    medium: { width: "100%" },
    large: { width: 600 },
  },
  header: {
    flexDirection: "row",
    width: "100%",
    alignItems: "center",
    justifyContent: "space-between",
    small: { marginBottom: 40 },
    medium: { marginBottom: 60 },
  },
  side: { alignItems: "flex-start", minWidth: 44, medium: { flex: "1 1 0" } },
  title: {
    fontWeight: "bold",
    textAlign: "center",
    textWrap: "balance",
    xsmall: { fontSize: 18 },
    small: { fontSize: 20 },
    medium: { fontSize: 24 },
  },
  image: {
    xsmall: { width: 125, height: 125, marginBottom: 30 },
    small: { width: 200, height: 200, marginBottom: 30 },
    medium: { width: 250, height: 250, marginBottom: 50 },
  },
  body: {
    textAlign: "center",
    textWrap: "balance",
    small: { fontSize: 16, marginInline: 30, marginBottom: 30 },
    medium: { fontSize: 20, marginInline: 50, marginBottom: 50 },
  },
  buttons: {
    alignSelf: "stretch",
    justifyContent: "space-between",
    small: { flexDirection: "column" },
    medium: { flexDirection: "row" },
  },
  button: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    width: 265,
    maxWidth: "100%",
    minHeight: 48,
    marginTop: 10,
    marginBottom: 8,
    marginInline: "auto",
    paddingInline: 12,
    borderRadius: 6,
    borderWidth: 1,
    borderStyle: "solid",
  },
  secondary: { backgroundColor: Colors.white, borderColor: Colors.border },
  secondaryHover: { backgroundColor: Colors.lightGray, borderColor: Colors.border },
  primary: filled(Colors.primary),
  primaryHover: filled(Colors.primaryDark),
  danger: filled(Colors.alert),
  dangerHover: filled(Colors.alertDark),
  icon: { marginRight: 8, small: { width: 20, height: 20 }, medium: { width: 25, height: 25 } },
  label: {
    fontWeight: "bold",
    textAlign: "center",
    small: { fontSize: 16 },
    medium: { fontSize: 20 },
  },
  labelOnColor: { color: Colors.white },
});
