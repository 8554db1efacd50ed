/*
 * Draws the draft button of the wide nav bar and passes its press on to the caller, which does the
 * saving. Label, pictures and colours are fixed here. The parent decides when it is disabled,
 * which swaps both the picture and the text colour.
 */
import { ToolTextButton } from "../../design/kit/tool_text_button";
import { navBarButtonStyles } from "../../design/kit/nav_bar_button_styles";
import { StyleSheet } from "../../design/layout/style_sheet";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";

interface Props {
  isDisabled?: boolean;
  onSaveDraft: () => void;
}

/** Orange is a draft, everywhere in Kivora. */
export function SaveDraftButton({ isDisabled, onSaveDraft }: Props) {
  return (
    <ToolTextButton
      testID=":explicit-save-drafts-button"
      accessibilityLabel="Save As Draft"
      imageSrc={ImageAssets.Icons.checkmark_draft_red}
      imageDisabledSrc={ImageAssets.Icons.drafts_grey}
      imageProps={{ style: styles.icon }}
      text="Draft"
      textColor={Colors.draft}
      textDisabledColor={Colors.textDisabled}
      textProps={{ style: styles.text }}
      spacerWidth={8}
      style={[navBarButtonStyles.default, styles.button]}
      hoverStyle={navBarButtonStyles.hover}
      activeStyle={navBarButtonStyles.active}
      instrument="CreativeTools:SaveDraft"
      isDisabled={isDisabled}
      onPress={onSaveDraft}
    />
  );
}

/**
 * The small, medium and large entries apply by size class. On small the word is hidden and the
 * icon stands alone at 20px, so the button then depends on its accessibility label for a name.
 */
const styles = StyleSheet.create({
  button: { flexDirection: "row", paddingInline: 10 },
  icon: {
    small: { width: 20, height: 20 },
    medium: { width: 25, height: 25 },
    large: { width: 28, height: 28 },
  },
  text: {
    fontWeight: "bold",
    small: { display: "none" },
    medium: { fontSize: 14, display: "block" },
    large: { fontSize: 16 },
  },
});
