/*
 * Shows the activity's button in the middle of the nav bar, with the preview picture where there
 * is one that loads and an icon otherwise. Its own state is a single flag for a picture that
 * failed, and a press goes straight to the caller. Both the size class and a width query can hide
 * the words.
 */
import { useState } from "react";
import { getResizedImageUrlFromResizableUrl } from "../../core/utils/resizable_image_url";
import { ToolTextButton } from "../../design/kit/tool_text_button";
import { navBarButtonStyles } from "../../design/kit/nav_bar_button_styles";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";
import { useMediaQuery } from "../../design/theme/use_media_query";
import type { AnsweredActivity } from "../host";

interface ViewInstructionsButtonProps {
  prompt: AnsweredActivity;
  /** It looks so, and can be pressed all the same: one may always read what to do. */
  isDisabled?: boolean;
  textStyles?: StyleProp;
  onViewInstructions: () => void;
}

/**
 * `isDisabled` isn't handed on to the button. It only puts the disabled colour in the place of
 * `textStyles`, so `onPress` stays live.
 */
export function ViewInstructionsButton({
  prompt,
  isDisabled = false,
  textStyles,
  onViewInstructions,
}: ViewInstructionsButtonProps) {
  // Set by the image's `onError`. Should the icon fail as well, the same value is set again, so
  // this can't go round in a loop.
  const [isPictureLost, setPictureLost] = useState(false);
  // On small tablets they would push the button that hands in over the edge.
  const hasNoRoomForWords = useMediaQuery("(max-width: 699px)");
  // Undefined when the load has failed, when there is no preview item or when that item has no
  // address; each case leads to the icon. Otherwise a version of 200 by 200 is asked for, though
  // it is drawn at 32px at most.
  const picture = isPictureLost ? undefined : prompt.preview_item?.versioned_asset_base_url;
  return (
    <ToolTextButton
      testID=":view-instructions-modal-button"
      accessibilityLabel="View Instructions"
      imageSrc={
        picture ? getResizedImageUrlFromResizableUrl(200, 200, picture) : ImageAssets.Icons.instructions_icon
      }
      imageProps={{ style: styles.picture, resizeMode: "cover", onError: () => setPictureLost(true) }}
      text="View Instructions"
      textProps={{
        style: [styles.text, isDisabled ? styles.disabled : textStyles, hasNoRoomForWords && styles.hidden],
      }}
      spacerWidth={10}
      style={[navBarButtonStyles.default, styles.button]}
      hoverStyle={navBarButtonStyles.hover}
      activeStyle={navBarButtonStyles.active}
      instrument="CreativeTools:ViewInstructions"
      onPress={onViewInstructions}
    />
  );
}

/**
 * `hidden` comes last in the button's list of text styles, after the size entries that set
 * `display` to block.
 */
const styles = StyleSheet.create({
  button: { flexDirection: "row", paddingInline: 8 },
  picture: {
    borderRadius: "50%",
    // Many templates are as white as the bar.
    boxShadow: `0 0 0 1px ${Colors.textSecondary}`,
    small: { width: 30, height: 30 },
    medium: { width: 27, height: 27 },
    large: { width: 32, height: 32 },
  },
  text: {
    fontWeight: "bold",
    whiteSpace: "nowrap",
    small: { display: "none" },
    medium: { display: "block", fontSize: 14 },
    large: { fontSize: 17 },
  },
  disabled: { color: Colors.textDisabled },
  hidden: { display: "none" },
});
