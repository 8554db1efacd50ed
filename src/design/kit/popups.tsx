/*
 * Puts a short message with a check mark into an overlay on the page and hands back the function
 * that removes it. Nothing here closes it by time or by a press, so the caller must keep that
 * function and call it.
 */
import type { ReactNode } from "react";
import { Image } from "../layout/image";
import { StyleSheet } from "../layout/style_sheet";
import { View } from "../layout/view";
import { appendToDOM, Overlay } from "../overlays/dom_overlay";
import { ImageAssets } from "../pictures/image_assets";
import { Colors } from "../theme/colors";
import { Text } from "./text";

export const Popups = {
  /** Stands over the page, which stays usable, until the function that it returns is called. */
  success(title: ReactNode, body?: ReactNode): () => void {
    // Without backdrop and focus trap, work on the page goes on. The status role lets screen
    // readers tell the news without interrupting.
    return appendToDOM(
      <Overlay disableBackdrop trapFocus={false}>
        <View accessibilityRole="status" style={styles.box}>
          <Image
            source={ImageAssets.Icons.check_white}
            resizeMode="stretch"
            accessibilityLabel="green-check"
            style={styles.check}
          />
          <Text style={styles.title}>{title}</Text>
          <Text style={styles.body}>{body}</Text>
        </View>
      </Overlay>,
    );
  },
};

/**
 * The picture gets its round background here: a radius of 100 on a square of 40 is cut to 20,
 * which makes a circle.
 */
const styles = StyleSheet.create({
  box: {
    alignItems: "center",
    justifyContent: "center",
    maxWidth: "calc(100% - 32px)",
    padding: 15,
    border: `1px solid ${Colors.transparentBlack30}`,
    borderRadius: 5,
    backgroundColor: Colors.white,
    boxShadow: `0 0 10px ${Colors.transparentBlack30}`,
  },
  check: { width: 40, height: 40, marginBottom: 10, borderRadius: 100, backgroundColor: Colors.secondary },
  title: { paddingTop: 8, fontSize: 18, fontWeight: "bold", textAlign: "center" },
  body: { padding: 10, paddingInline: 20, fontSize: 16, textAlign: "center" },
});
