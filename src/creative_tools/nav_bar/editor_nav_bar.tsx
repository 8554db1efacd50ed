/*
 * Lays out the editor's top bar in three parts: leaving and view tools, the activity's
 * instructions, and saving or recording. It reads the editor store as an observer, works out a
 * look and a few flags from it, and hands these down to the buttons. Presses go back to the store,
 * the canvas, the host or the functions that leave and finish the post. An active recording puts
 * the recorder's controls in the place of the buttons that save.
 */
import { observer } from "mobx-react-lite";
import { use } from "react";
import { ToolExitButton } from "../../design/kit/tool_exit_button";
import { GreenCheckButton } from "../../design/kit/green_check_button";
import { NavBar } from "../../design/kit/nav_bar";
import { OutsideClickTarget } from "../../design/overlays/outside_click";
import { isSizeOrLarger, SizeClassContext } from "../../design/layout/size_class";
import { Spacer } from "../../design/layout/view";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { RecordingControls, RecordingControlsLayout, RecordingState } from "../../media";
import { useEditor } from "../editor_context";
import { confirmExit } from "../finish/confirm_exit";
import { finishPost } from "../finish/finish_post";
import type { NavBarButton } from "../host";
import { CommentsToggleButton } from "./comments_toggle_button";
import { MoreActionsMenu } from "./more_actions_menu";
import { NavBarIconButton } from "./nav_bar_icon_button";
import { SaveDraftButton } from "./save_draft_button";
import { UndoRedoButtons } from "./undo_redo_buttons";
import { ViewInstructionsButton } from "./view_instructions_button";

const { Icons } = ImageAssets;

/**
 * Ink is the text colour that can be read on the bar: white on red, black on the lighter grounds.
 * With recording off there are no progress colours, as the bar then gets no progress either.
 */
const LOOKS = {
  recording: { bar: Colors.red, ink: Colors.white, progress: Colors.lightRed, ground: Colors.red },
  paused: { bar: Colors.lightRed, ink: Colors.black, progress: Colors.mediumGray, ground: Colors.lightRed },
  off: { bar: Colors.white, ink: Colors.black, progress: undefined, ground: undefined },
};

/** Leaves and finishes the post, and steers the view of its page. While Draw and Record runs it is the recorder's bar. */
export const EditorNavBar = observer(function EditorNavBar() {
  const editor = useEditor();
  const { canvas, pages, host, overlay, screenRecording: recording, hiddenButtons } = editor;
  // Without a width from the context the bar counts as medium, so it isn't narrow and draws its
  // full set of buttons.
  const { width = "medium" } = use(SizeClassContext);
  const isNarrow = !isSizeOrLarger(width, "medium");
  // The menu of the narrow bar checks the same list, so a button hidden here doesn't turn up there
  // instead.
  const shows = (button: NavBarButton) => !hiddenButtons.includes(button);

  // With no recorder the state falls back to OFF. Each `recording!` below relies on that: it is
  // read only behind a check of this state.
  const state = recording?.state ?? RecordingState.OFF;
  const look = state.isRecording() ? LOOKS.recording : state.isPaused() ? LOOKS.paused : LOOKS.off;
  // White icons go with the red bar alone. The paused bar is light red, so it keeps the dark ones.
  const motif = state.isRecording() ? "light" : undefined;
  // In milliseconds. 30,000 of 120,000 gives the bar a progress of 0.25, while the controls get
  // seconds, 30 and 120.
  const elapsed = recording?.elapsedTimeMs ?? 0;

  // Undefined when the host has no prompt or the button is hidden. This one value decides on the
  // button in the middle, on the width asked for below and on whether a narrow bar hides the time.
  // At 700px, for example, the controls have room for words without an activity (580) but not with
  // one (800).
  const activity = shows("promptInstructions") ? host.promptObj : undefined;
  // An activity has a button with words of its own in the bar.
  const hasRoomForWords = useMediaQuery(`(min-width: ${activity ? 800 : 580}px)`);

  // An overlay disables leaving, saving and the view tools, while View Instructions only takes on
  // the look of it. The recorder's controls aren't given this flag.
  const isResting = overlay !== undefined;
  // Saving a draft and finishing also wait for the page to load and for a running finish to end,
  // so a second press can't start another one meanwhile.
  const isNotReady = pages.isLoadingPage || editor.finishing.isBusy;
  const leave = { isDisabled: isResting, foregroundMotif: motif };

  // The bin marks leaving a new post; an existing post or an active recording gets the exit
  // button's default icon. On a narrow bar zoom, the tools switch, comments and the draft move
  // into the menu, while undo, redo and Upload stay in the bar.
  return (
    <NavBar
      color={look.bar}
      progress={state.isActive() ? elapsed / recording!.maxTimeMs : undefined}
      progressColor={look.progress}
      progressBackgroundColor={look.ground}
      isProgressBarFlashing={state.isRecording() && recording!.isAboutToEnd}
    >
      <NavBar.Left>
        {shows("exit") && (
          <>
            <ToolExitButton
              {...leave}
              icon={editor.isExistingItem || state.isActive() ? undefined : "trash"}
              onPress={(event) => void confirmExit(editor, event)}
            />
            <Spacer flex="0 1 24px" />
          </>
        )}
        {!isNarrow && (
          <>
            {shows("zoom") && (
              <OutsideClickTarget target="ZoomButton">
                <NavBarIconButton
                  testID=":zoom-button"
                  label="Zoom"
                  icons={[Icons.zoom_in_nav_black, Icons.zoom_in_nav_white, Icons.zoom_in_nav_disabled]}
                  instrument="CreativeTools:Zoom"
                  isLight={motif === "light"}
                  isDisabled={isResting || editor.hasPageRecording}
                  isSelected={canvas.isMapShown}
                  onPress={canvas.toggleMap}
                />
              </OutsideClickTarget>
            )}
            {shows("showHideTools") && (
              <NavBarIconButton
                testID=":show-hide-button"
                {...(editor.showAllTools
                  ? {
                      label: "Hide tools",
                      icons: [Icons.hide_tools_black, Icons.hide_tools_white, Icons.hide_tools_grey],
                      instrument: "CreativeTools:HideTools",
                    }
                  : {
                      label: "Show tools",
                      icons: [Icons.show_tools_black, Icons.show_tools_white, Icons.show_tools_grey],
                      instrument: "CreativeTools:ShowTools",
                    })}
                isLight={motif === "light"}
                isDisabled={isResting}
                onPress={editor.toggleTools}
              />
            )}
            <Spacer flex="0 1 24px" />
          </>
        )}
        {shows("undoRedo") && <UndoRedoButtons isLight={motif === "light"} isDisabled={isResting} />}
      </NavBar.Left>
      <NavBar.Center>
        {activity && (
          <ViewInstructionsButton
            prompt={activity}
            isDisabled={isResting}
            textStyles={{ color: look.ink }}
            onViewInstructions={() => host.onViewInstructions?.()}
          />
        )}
      </NavBar.Center>
      <NavBar.Right>
        {isNarrow && <MoreActionsMenu isDarkNavBar={motif === "light"} isDisabled={isResting} />}
        {state.isActive() ? (
          <RecordingControls
            elapsedTimeS={elapsed / 1000}
            maxTimeS={recording!.maxTimeMs / 1000}
            recordingState={state}
            // The line along the bar tells it, too.
            hidesTime={isNarrow && Boolean(activity)}
            layout={hasRoomForWords ? undefined : RecordingControlsLayout.COMPACT}
            textStyles={{ color: look.ink }}
            onDone={() => void recording!.stop()}
          />
        ) : (
          <>
            {!isNarrow && shows("comments") && (
              <CommentsToggleButton
                count={editor.comments?.length}
                isDisabled={isResting}
                toggleShowComments={editor.toggleShowComments}
              />
            )}
            {!isNarrow && shows("saveDraft") && (
              <SaveDraftButton
                isDisabled={isResting || isNotReady}
                onSaveDraft={() => void finishPost(editor, "onSaveDraft")}
              />
            )}
            {shows("done") && (
              <GreenCheckButton
                accessibilityLabel="Upload"
                instrument="CreativeTools:SavePost"
                isDisabled={isResting || isNotReady}
                onPress={() => void finishPost(editor, "onDone")}
              />
            )}
          </>
        )}
      </NavBar.Right>
    </NavBar>
  );
});
