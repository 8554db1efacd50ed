/*
 * Draws the press targets of the camera screen: small tools for the bar, and the round buttons
 * that take a photo or run a recording. The components keep no state; the caller passes the press
 * handler and, for video, the recording state from which the look is worked out at render. A mouse
 * click on a bar tool also gives up the focus, so that the space bar works the camera instead of
 * pressing the tool again.
 */
import { ToolImageButton, type ToolImageButtonProps } from "../../design/kit/tool_image_button";
import { navBarButtonStyles } from "../../design/kit/nav_bar_button_styles";
import type { PressableProps, PressEvent } from "../../design/kit/pressable";
import { ImageAssets } from "../../design/pictures/image_assets";
import { recordingBlinkClass, recordingButtonStyles } from "../recording/recording_button_styles";
import type { RecordingState } from "../recording/recording_state";
import styles from "./camera_buttons.module.css";

const { Icons } = ImageAssets;

/** A button in the bar above the camera's picture. */
export function CameraBarButton({ onPress, ...props }: Omit<ToolImageButtonProps, "style">) {
  return (
    <ToolImageButton
      {...props}
      imageProps={{ style: navBarButtonStyles.icon }}
      style={navBarButtonStyles.default}
      hoverStyle={navBarButtonStyles.hover}
      activeStyle={navBarButtonStyles.active}
      onPress={(event) => {
        leaveFocus(event);
        onPress?.(event);
      }}
    />
  );
}

/** After a click the space bar belongs to the camera again. */
export function leaveFocus({ type, detail }: PressEvent): void {
  // Browsers put the number of clicks in detail: a mouse click has 1 or more, one made from the
  // keyboard has 0. People who move by keyboard therefore keep their place, and only after the
  // mouse does the button lose the focus.
  if (type === "click" && detail && document.activeElement instanceof HTMLElement) {
    document.activeElement.blur();
  }
}

type CameraButtonProps = Pick<PressableProps, "onPress" | "isDisabled" | "instrument" | "eventProperties">;

export function TakePhotoButton(props: CameraButtonProps) {
  return (
    <ToolImageButton
      {...props}
      testID=":take-photo-button"
      accessibilityLabel="Take photo"
      imageSrc={Icons.photo_tool_black}
      imageProps={{ style: { width: 25, height: 25 } }}
      className={styles.round}
      style={recordingButtonStyles.default}
      hoverStyle={recordingButtonStyles.disabled}
      activeStyle={recordingButtonStyles.disabled}
    />
  );
}

const isOff = {
  label: "Start Video Recording",
  icon: Icons.video_tool_black,
  hoverIcon: Icons.video_tool_black,
  style: recordingButtonStyles.default,
  hoverStyle: recordingButtonStyles.disabled,
};
const isPaused = {
  label: "Resume Video Recording",
  icon: Icons.video_tool_black,
  hoverIcon: Icons.video_tool_white,
  style: recordingButtonStyles.defaultPaused,
  hoverStyle: recordingButtonStyles.hoverPaused,
};
const isRecording = {
  label: "Pause Video Recording",
  icon: Icons.pause_white,
  hoverIcon: Icons.pause_white,
  style: recordingButtonStyles.defaultRecording,
  hoverStyle: recordingButtonStyles.hoverRecording,
};

/** Starts, pauses and resumes. */
export function TakeVideoButton({
  recordingState,
  isDisabled,
  ...props
}: CameraButtonProps & { recordingState: RecordingState }) {
  // While the recorder starts or stops, a press could only collide with that step, so the button
  // is disabled even when the caller allows it.
  const isBusy = recordingState.isStartingOrStopping();
  // Recording is asked first, then paused, and whatever is neither looks off. A paused state gives
  // the resume label and a black icon that turns white under the pointer, and it blinks.
  const look = recordingState.isRecording() ? isRecording : recordingState.isPaused() ? isPaused : isOff;
  return (
    <ToolImageButton
      {...props}
      isDisabled={isDisabled || isBusy}
      testID=":take-video-button"
      accessibilityLabel={isBusy ? "Video Recording Disabled" : look.label}
      imageSrc={look.icon}
      imageHoverSrc={look.hoverIcon}
      imageProps={{
        className: recordingState.isPaused() ? recordingBlinkClass : undefined,
        style: { width: 25, height: 25 },
      }}
      className={styles.round}
      style={look.style}
      hoverStyle={look.hoverStyle}
      activeStyle={look.hoverStyle}
      disabledStyle={recordingButtonStyles.disabled}
    />
  );
}
