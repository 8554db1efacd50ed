/*
 * Lays out the camera: a bar above, the live picture below, and three buttons once the picture
 * plays. One controller holds the camera, the timer and the session for as long as the screen is
 * mounted; the components read from it and pass presses back. The bar, the picture and the buttons
 * observe for themselves what they show, so a change redraws the part that reads it. The three
 * buttons and the space bar all end in pressCameraButton and differ only in the action they
 * report.
 */
import { observer } from "mobx-react-lite";
import { use, useEffect, useLayoutEffect, useState, type ReactNode } from "react";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { FadingStatusMessage } from "../../design/kit/fading_status_message";
import { Badge } from "../../design/core/badge";
import { joinClasses } from "../../design/core/join_classes";
import { Hotkeys } from "../../design/gestures/hotkeys";
import { CircularProgress } from "../../design/core/circular_progress";
import { ToolExitButton } from "../../design/kit/tool_exit_button";
import { NavBar } from "../../design/kit/nav_bar";
import { Text } from "../../design/kit/text";
import { isSizeOrLarger, SizeClassContext } from "../../design/layout/size_class";
import { StyleSheet } from "../../design/layout/style_sheet";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";
import { RecordingControls } from "../recording/recording_controls";
import { CameraBarButton, leaveFocus, TakePhotoButton, TakeVideoButton } from "./camera_buttons";
import { CameraController, type CameraHost } from "./camera_controller";
import { CameraPreview } from "./camera_preview";
import styles from "./camera_screen.module.css";

/**
 * All props but instructions go to the controller as its host.
 */
interface CameraScreenProps extends CameraHost {
  /** Stands in the place of the title: the button that shows what to do. */
  instructions?: ReactNode;
}

const { Icons } = ImageAssets;

/** Fills its place with the browser's camera. */
export default withScreenTracking("CameraScreen")(
  observer(function CameraScreen({ instructions, ...host }: CameraScreenProps) {
    // Keeps a single controller from the first render on. Later props reach it only through
    // setHost, so what the constructor reads, such as the picture size, stays as it was at first.
    const [controller] = useState(() => new CameraController(host));
    // Without a dependency list this runs after each render and before the effect below, so the
    // controller calls the newest callbacks, and open already finds the current host.
    useLayoutEffect(() => controller.setHost(host));
    // What open answers is the closing function, which React calls on unmounting and before
    // opening again.
    useEffect(() => controller.open(), [controller]);

    const { camera, isPreviewPlaying } = controller;
    return (
      <div className={styles.screen}>
        <CameraBar controller={controller} instructions={instructions} />
        <div className={styles.stage}>
          <CameraPreview
            camera={camera}
            onVideo={controller.setPreview}
            onPlaying={controller.onPlaying}
            className={joinClasses(
              styles.preview,
              controller.isMirrored && styles.mirrored,
              !isPreviewPlaying && styles.starting,
            )}
          />
          {isPreviewPlaying ? (
            <CameraButtons controller={controller} />
          ) : (
            <CircularProgress size={50} color="inherit" className={styles.waiting} />
          )}
        </div>
      </div>
    );
  }),
);

const CameraBar = observer(function CameraBar({
  controller,
  instructions,
}: {
  controller: CameraController;
  instructions?: ReactNode;
}) {
  const { camera, session, timer, isPreviewPlaying, isVideo } = controller;
  const { size } = use(SizeClassContext);
  const { state, elapsedTimeMs, maxTimeMs } = session;
  const isActive = state.isActive();
  // Only the red bar of a running recording needs light ink. A pause turns the bar light red and
  // keeps the ink black.
  const motif = state.isRecording() ? "light" : undefined;
  const ink = { color: motif ? Colors.white : Colors.black };
  // The list is filled when a camera has opened and is not emptied while switching to another, so
  // the tools that depend on it stay in place meanwhile.
  const isOpen = camera.cameras.length > 0;
  // The recording controls need the bar while a video is on, so on a small screen the title gives
  // way to them. Instructions, where given, are shown either way.
  const hasRoomForTitle = !isActive || isSizeOrLarger(size, "medium");
  // The bar doubles as a clock: 75,000 ms of 300,000 fill a quarter of it. Near the end it
  // flashes, except during a pause.
  return (
    <NavBar
      color={state.isRecording() ? Colors.red : state.isPaused() ? Colors.lightRed : Colors.white}
      progress={isActive ? elapsedTimeMs / maxTimeMs : 0}
      progressColor={state.isPaused() ? Colors.mediumGray : Colors.lightRed}
      isProgressBarFlashing={session.isAboutToEnd && !state.isPaused()}
    >
      <NavBar.Left>
        <ToolExitButton
          foregroundMotif={motif}
          onPress={(event) => {
            // Exit may only ask a question and leave the screen open, so the focus is given up
            // first.
            leaveFocus(event);
            void controller.exit(event);
          }}
        />
      </NavBar.Left>
      <NavBar.Center>
        {instructions ? (
          <div className={motif && styles.onDarkBar}>{instructions}</div>
        ) : (
          hasRoomForTitle && (
            <h1 className={styles.title}>
              <Text style={[sizes.title, ink]}>{isVideo ? "Record a Video" : "Take a Photo"}</Text>
            </h1>
          )
        )}
      </NavBar.Center>
      <NavBar.Right style={sizes.buttons}>
        {isOpen && !isActive && camera.cameras.length > 1 && (
          <CameraBarButton
            testID=":switch_camera"
            accessibilityLabel="Switch Camera"
            imageSrc={Icons.flip_camera_black}
            isDisabled={!isPreviewPlaying}
            onPress={() => void controller.switchCamera()}
          />
        )}
        {isOpen && controller.hasMirrorButton && (
          <CameraBarButton
            testID=":mirror-camera"
            accessibilityLabel="Mirror Camera"
            aria-pressed={controller.isMirrored}
            imageSrc={Icons.mirror_black}
            onPress={() => controller.toggleMirror()}
          />
        )}
        {isOpen && !isActive && (
          <Badge badgeContent={timer.seconds} showZero color="primary" badgeClassName={styles.seconds}>
            <CameraBarButton
              testID=":toggle-timer"
              accessibilityLabel="Toggle Timer"
              imageSrc={Icons.timer_black}
              onPress={() => timer.toggle()}
            />
          </Badge>
        )}
        {isActive && (
          <RecordingControls
            elapsedTimeS={elapsedTimeMs / 1000}
            maxTimeS={maxTimeMs / 1000}
            recordingState={state}
            onDone={() => void session.stop()}
            textStyles={ink}
          />
        )}
      </NavBar.Right>
    </NavBar>
  );
});

/** One for each thumb, and one for the mouse. */
const CameraButtons = observer(function CameraButtons({ controller }: { controller: CameraController }) {
  const { session, isVideo, hintMs } = controller;
  // Bundles what all ways of pressing share. sawTooltip says that a hint was set up, not that it
  // could still be seen at the moment of the press.
  const describe = (action: string) => ({
    onPress: () => void controller.pressCameraButton(),
    instrument: isVideo ? "startVideoRecording" : "takePhoto",
    eventProperties: {
      sawTooltip: hintMs > 0,
      timerDelay: controller.timer.seconds,
      isCameraMirrored: controller.isMirrored,
      action,
    },
  });
  const button = (action: string) =>
    isVideo ? (
      <TakeVideoButton recordingState={session.state} {...describe(action)} />
    ) : (
      <TakePhotoButton {...describe(action)} />
    );
  // A hotkey takes its handler as onKeyDown, so onPress is split off and the rest goes along as
  // tracking.
  const { onPress, ...tracking } = describe("space-bar");
  return (
    <div className={styles.buttons}>
      <Hotkeys keyName="space" filter={isBesideButtons} onKeyDown={onPress} {...tracking} />
      {button("left-side-button")}
      <div className={styles.center}>
        {session.state.isOff() && hintMs > 0 && (
          <div className={styles.hint}>
            <FadingStatusMessage
              statusMessage={{
                text: isVideo ? "Press space bar to record" : "Press space bar to take photo",
                duration: hintMs,
              }}
            />
          </div>
        )}
        {button("center-button")}
      </div>
      {button("right-side-button")}
    </div>
  );
});

/** A button that has the focus takes the space bar for itself, and so does the count-down. */
function isBesideButtons({ target }: KeyboardEvent): boolean {
  // The search starts at the target itself and then goes up. With the focus on the timer button,
  // say, the space bar changes the delay; without this test it would take a photo as well.
  return !(target instanceof Element && target.closest("[role=button], [data-overlay]"));
}

const sizes = StyleSheet.create({
  /** Rather than to lie over the title, they move it. */
  buttons: { minWidth: "min-content" },
  title: {
    fontWeight: "bold",
    whiteSpace: "nowrap",
    small: { fontSize: 16 },
    medium: { fontSize: 20 },
    large: { fontSize: 24 },
  },
});
