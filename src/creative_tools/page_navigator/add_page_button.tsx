/*
 * Draws the button below the list of pages that adds a page to the post. It keeps no state: it
 * takes the canvas from the editor context and hands it to the page operation with each press.
 */
import { dropSecondPress } from "../../design/gestures/second_press";
import { ToolTextButton } from "../../design/kit/tool_text_button";
import { StyleSheet } from "../../design/layout/style_sheet";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";
import { toolButtonStateStyles } from "../../canvas";
import { useEditor } from "../editor_context";
import { addPage } from "../pages/page_operations";

export function AddPageButton() {
  const { canvas } = useEditor();
  return (
    <ToolTextButton
      testID=":add-page"
      accessibilityLabel="Add page"
      imageSrc={ImageAssets.Icons.add_page_black}
      imageProps={{ style: styles.icon }}
      text="Add Page"
      textProps={{ style: styles.text }}
      style={styles.button}
      hoverStyle={toolButtonStateStyles.hover}
      activeStyle={toolButtonStateStyles.active}
      instrument="CreativeTools:AddPage"
      onPress={() => {
        // The page is added first, and `dropSecondPress` is called after it within the same press.
        addPage(canvas);
        dropSecondPress();
      }}
    />
  );
}

/**
 * On small the words are hidden, and the accessibility label still names the button. The shadow is
 * shifted up by 1px, which sets the button off from the list above it.
 */
const styles = StyleSheet.create({
  button: {
    flexDirection: "column",
    alignItems: "center",
    gap: 6,
    padding: 10,
    backgroundColor: Colors.white,
    boxShadow: "0 -1px 2px rgb(94 102 118 / 30%)",
  },
  icon: { small: { width: 27, height: 27 }, medium: { width: 33, height: 33 } },
  text: { fontSize: 13, fontWeight: "bold", small: { display: "none" }, medium: { display: "block" } },
});
