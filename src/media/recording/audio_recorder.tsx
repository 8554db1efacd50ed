/*
 * Draws a voice session as a bar and passes presses back to it; it holds no state of its own.
 * While the session is active there are an exit button and the recording controls, otherwise a
 * spinner. The line of progress is there whenever the session isn't off. Colors follow whether it
 * records or is paused. Leaving goes through a question first, while stopping and pausing act at
 * once.
 */
import { observer } from "mobx-react-lite";
import { ask } from "../../design/dialogs/ask";
import { CircularProgress } from "../../design/core/circular_progress";
import { LinearProgress } from "../../design/core/linear_progress";
import { ToolExitButton } from "../../design/kit/tool_exit_button";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import { Spacer, View } from "../../design/layout/view";
import { Colors } from "../../design/theme/colors";
import { t } from "../../strings";
import blink from "./recording_blink.module.css";
import { recordingButtonStyles } from "./recording_button_styles";
import { RecordingControls, type RecordingControlsLayout } from "./recording_controls";
import type { VoiceSession } from "./use_voice_session";

interface AudioRecorderProps {
  /** Starts by itself or by its owner: the bar has no button for that. */
  session: VoiceSession;
  /** Compact in small places unless told otherwise. */
  layout?: RecordingControlsLayout;
  /**
   * The container of the button and the spacer stay even without the button.
   */
  hideExitButton?: boolean;
  controlsContainerStyle?: StyleProp;
}

/** The bar of a voice recording. */
export const AudioRecorder = observer(function AudioRecorder({
  session,
  layout,
  hideExitButton,
  controlsContainerStyle,
}: AudioRecorderProps) {
  // Times come in milliseconds. At 30000 of 120000 the progress is 25, and the controls get 30 and
  // 120 seconds. A session that is neither off nor active shows 0.
  const { state, elapsedTimeMs, maxTimeMs, isAboutToEnd } = session;
  const isRecording = state.isRecording();
  // White ink goes with the recording ground, black with the others. The end drawing near makes
  // the line blink only while recording; a paused one stays still and gray.
  const ink = isRecording ? Colors.white : Colors.black;
  // When it neither records nor is paused this is `false`, which adds no style.
  const ground = isRecording
    ? recordingButtonStyles.defaultRecording
    : state.isPaused() && recordingButtonStyles.defaultPaused;

  return (
    <View style={[styles.bar, ground]}>
      <View style={[styles.row, controlsContainerStyle]}>
        {state.isActive() ? (
          <>
            <View testID=":recording-bar-exit-button">
              {!hideExitButton && (
                <ToolExitButton
                  foregroundMotif={isRecording ? "light" : undefined}
                  onPress={() => void askToCancel(session)}
                />
              )}
            </View>
            <Spacer width={15} />
            <RecordingControls
              elapsedTimeS={elapsedTimeMs / 1000}
              maxTimeS={maxTimeMs / 1000}
              recordingState={state}
              layout={layout}
              textStyles={{ color: ink }}
              pauseBtnStyles={{ borderColor: ink }}
              onDone={() => void session.stop()}
              onPauseResume={() => void session.pauseOrResume()}
            />
          </>
        ) : (
          <View style={styles.busy}>
            <CircularProgress size={20} />
          </View>
        )}
      </View>
      {!state.isOff() && (
        <LinearProgress
          isEdge
          value={state.isActive() ? (100 * elapsedTimeMs) / maxTimeMs : 0}
          colors={[
            state.isPaused() ? Colors.mediumGray : isAboutToEnd ? Colors.white : Colors.lightRed,
            isRecording ? Colors.red : state.isPaused() ? Colors.lightRed : Colors.white,
          ]}
          className={isRecording && isAboutToEnd ? blink.blinkFast : undefined}
        />
      )}
    </View>
  );
});

/**
 * The recording isn't paused for the question, so its time can run on while the dialog is open.
 * That is why the state is read from the session after the answer and not before. A paused session
 * counts as active and can be cancelled too; any answer but yes leaves the session as it is.
 */
async function askToCancel(session: VoiceSession): Promise<void> {
  const isSure = await ask({
    title: { i18nKey: "audioRecorder:cancelRecordingModalTitle" },
    message: { i18nKey: "audioRecorder:cancelRecordingModalMessage" },
    ok: t("audioRecorder:cancelRecording"),
    cancel: t("audioRecorder:keepRecording"),
    tone: "DANGER",
    isOverWork: true,
  });
  // The limit may have ended it meanwhile: then it is kept.
  if (isSure && session.state.isActive()) session.cancel();
}

/**
 * `minHeight` keeps the row from shrinking to the spinner, which is only 20 high.
 */
const styles = StyleSheet.create({
  bar: { overflow: "hidden", borderRadius: 6 },
  row: { flexDirection: "row", alignItems: "center", justifyContent: "space-between", padding: 8 },
  busy: { flex: 1, alignItems: "center", justifyContent: "center", minHeight: 44 },
});
