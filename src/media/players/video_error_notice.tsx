/*
 * Chooses one sentence for why a film doesn't play and fits it to the box. A wide box shows the
 * sentence itself, a narrow one a round button that opens the same sentence in a dialog. It keeps
 * no state: everything follows from the four props.
 */
import { tell } from "../../design/dialogs/ask";
import { FloatingError } from "../../design/kit/error_message";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { StyleSheet } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";

interface VideoErrorNoticeProps {
  isTranscoding?: boolean;
  isOnline: boolean;
  videoWidth: number;
  videoHeight: number;
}

/** Says why a film doesn't play; where the words have no room, a button opens them. */
export function VideoErrorNotice({
  isTranscoding,
  isOnline,
  videoWidth,
  videoHeight,
}: VideoErrorNoticeProps) {
  // The order counts: a film still being processed gives that reason even when offline, and only
  // otherwise does the connection decide.
  const reason = isTranscoding
    ? "Video processing. Check back in a few minutes."
    : isOnline
      ? "Video not supported on this device or browser."
      : "Cannot load video. Check your internet connection.";
  // A box of 300 by 200 has the words 10 from its top, one of 300 by 150 passes `inset: 0`
  // instead. At exactly 250 wide it is already the button.
  if (videoWidth > 250) {
    return <FloatingError error={reason} containerStyle={videoHeight > 175 ? { top: 10 } : { inset: 0 }} />;
  }
  return (
    <View style={styles.center}>
      <ToolImageButton
        testID=":show-video-error"
        accessibilityLabel="Show video error"
        imageSrc={ImageAssets.Icons.error_exclamation}
        imageProps={{ style: styles.icon }}
        style={styles.button}
        hoverStyle={styles.touched}
        activeStyle={styles.touched}
        onPress={() => void tell({ title: reason, isOverWork: true })}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  center: { position: "absolute", inset: 0, alignItems: "center", justifyContent: "center" },
  button: {
    alignItems: "center",
    justifyContent: "center",
    borderRadius: "50%",
    backgroundColor: Colors.white,
    boxShadow: `0 0 5px ${Colors.transparentBlack30}`,
    small: { width: 31, height: 31 },
    medium: { width: 34, height: 34 },
    large: { width: 38, height: 38 },
  },
  touched: { boxShadow: `0 0 5px ${Colors.primary}, inset 0 0 0 2px ${Colors.primary}` },
  icon: {
    small: { width: 15, height: 15 },
    medium: { width: 18, height: 18 },
    large: { width: 22, height: 22 },
  },
});
