/*
 * Draws one row with the elapsed time, a pause button and a done button. It keeps neither state
 * nor clock: the owner passes in time and state, and presses go back through the callbacks.
 * Whether the recording is paused picks words, icon and blinking, while the layout and the size
 * class together pick the spacing and whether words stand beside time and check mark.
 */
import { use } from "react";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { Pressable } from "../../design/kit/pressable";
import { Text } from "../../design/kit/text";
import { Image } from "../../design/layout/image";
import { isSizeOrLarger, SizeClassContext } from "../../design/layout/size_class";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import { Spacer, View } from "../../design/layout/view";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";
import { useText } from "../../strings";
import { recordingBlinkClass, recordingButtonStyles } from "./recording_button_styles";
import type { RecordingState } from "./recording_state";

/**
 * The constant and the type share a name, so one import serves for both. "as const" keeps the
 * literals, which makes the type "compact" | "expanded" instead of any string.
 */
export const RecordingControlsLayout = { COMPACT: "compact", EXPANDED: "expanded" } as const;
export type RecordingControlsLayout = (typeof RecordingControlsLayout)[keyof typeof RecordingControlsLayout];

interface RecordingControlsProps {
  /**
   * Both times are in seconds and are multiplied by 1000 for the text, so 12 of 60 is passed on as
   * 12000 of 60000.
   */
  elapsedTimeS: number;
  /**
   * Only shown. Nothing here ends the recording when the time is reached.
   */
  maxTimeS: number;
  recordingState: RecordingState;
  onDone: () => void;
  /** Without it a recording can't rest. */
  onPauseResume?: () => void;
  /** Where there is no room for it. */
  hidesTime?: boolean;
  /**
   * Listed after the bar's own style for the time, and unused when the time is hidden.
   */
  textStyles?: StyleProp;
  /**
   * Listed after the pause button's own style, which sets a border and a size but no ground.
   */
  pauseBtnStyles?: StyleProp;
  /** Small places get the compact one in any case. */
  layout?: RecordingControlsLayout;
}

/** How long it is, and the buttons that pause and finish it. */
export function RecordingControls({
  elapsedTimeS,
  maxTimeS,
  recordingState,
  onDone,
  onPauseResume,
  hidesTime = false,
  textStyles,
  pauseBtnStyles,
  layout = RecordingControlsLayout.EXPANDED,
}: RecordingControlsProps) {
  const t = useText();
  const { size } = use(SizeClassContext);
  // Asking for the expanded layout has an effect only from the medium size up. Compact drops the
  // word before the time and the label of the done button, and halves the space before the pause
  // button from 30 to 15.
  const isCompact = layout === RecordingControlsLayout.COMPACT || !isSizeOrLarger(size, "medium");
  // Every state other than paused is drawn as recording, also while it is starting or stopping.
  const isPaused = recordingState.isPaused();
  // The time and the pause button's icon share this class, so both blink during a pause.
  const blink = isPaused ? recordingBlinkClass : undefined;
  const { Icons } = ImageAssets;
  // The gap before the done button is a grid column that can shrink. Compact with the time shown,
  // it is at most 15px and at least 6px; with the time hidden it may vanish altogether.
  return (
    <View style={styles.row}>
      {!hidesTime && (
        <Text className={blink} style={[styles.time, textStyles]}>
          {!isCompact && `${t(isPaused ? "audioRecorder:paused" : "audioRecorder:recording")} `}
          {t("audioRecorder:elapsedTime", { elapsed: elapsedTimeS * 1000, total: maxTimeS * 1000 })}
        </Text>
      )}
      {onPauseResume && (
        <>
          <Spacer width={isCompact ? 15 : 30} />
          <ToolImageButton
            testID=":pause-voice-caption"
            accessibilityLabel={t(
              isPaused ? "audioRecorder:resumeVoiceRecording" : "audioRecorder:pauseVoiceRecording",
            )}
            imageSrc={isPaused ? Icons.microphone_black : Icons.pause_white}
            imageHoverSrc={isPaused ? Icons.microphone_white : Icons.pause_white}
            imageProps={{ className: blink, style: styles.pauseIcon }}
            style={[styles.pause, pauseBtnStyles]}
            hoverStyle={recordingButtonStyles.hoverRecording}
            activeStyle={recordingButtonStyles.activeRecording}
            hitSlop={HIT_SLOP}
            onPress={onPauseResume}
          />
        </>
      )}
      <View
        style={[
          styles.gap,
          { gridTemplateColumns: `minmax(${hidesTime ? 0 : 6}px, ${isCompact ? 15 : 20}px)` },
        ]}
      />
      <Pressable
        testID=":done-recording"
        accessibilityLabel={t("audioRecorder:finishRecording")}
        style={styles.done}
        hoverStyle={recordingButtonStyles.hoverDone}
        activeStyle={recordingButtonStyles.activeDone}
        onPress={onDone}
      >
        <Image source={Icons.check_white} resizeMode="contain" style={styles.doneIcon} />
        {!isCompact && <Text style={styles.doneText}>{t("common:doneButtonTitle")}</Text>}
      </Pressable>
    </View>
  );
}

/**
 * Around the smallest pause button of 30 by 30 this makes an area of 44 by 46 to press.
 */
const HIT_SLOP = { top: 8, right: 7, bottom: 8, left: 7 };

/**
 * The done button's least width of 48 is just its icon of 20 with a padding of 14 on either side,
 * which is what remains when the label is left out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: "row", alignItems: "center", flexShrink: 1 },
  time: {
    fontWeight: "bold",
    fontVariantNumeric: "tabular-nums",
    whiteSpace: "nowrap",
    small: { fontSize: 14 },
    medium: { fontSize: 16 },
    large: { fontSize: 18 },
  },
  pause: {
    alignItems: "center",
    justifyContent: "center",
    border: `1px solid ${Colors.mediumGray}`,
    borderRadius: "50%",
    small: { width: 30, height: 30 },
    medium: { width: 35, height: 35 },
    large: { width: 40, height: 40 },
  },
  pauseIcon: { width: "55%", height: "55%" },
  // A width would count among what a bar can't do without.
  gap: { display: "grid", flexShrink: 1 },
  done: {
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: 6,
    minWidth: 48,
    minHeight: 40,
    paddingInline: 14,
    borderRadius: 100,
    backgroundColor: Colors.success,
  },
  doneIcon: { width: 20, height: 20 },
  doneText: { color: Colors.white, fontWeight: "bold", fontSize: 16 },
});
