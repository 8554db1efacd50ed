/*
 * Binds the keys for zooming, tools and pens while the editor is on screen. Escape is bound at all
 * times, zooming pauses under an overlay or during a page recording, and the tool, pen and help
 * keys exist only with their flag on and no overlay open. Tool keys come from the same action list
 * that supplies their shown and enabled checks, so both follow the editor's state.
 */
import { observer } from "mobx-react-lite";
import { Hotkeys } from "../../design/gestures/hotkeys";
import type { PenId } from "../../canvas";
import { isEnabled, isShown, runAction } from "../actions/editor_action";
import { TOOL_ACTIONS } from "../actions/toolbar_actions";
import { useEditor } from "../editor_context";
import type { EditorStore } from "../editor_store";
import { HELP_KEYS, showKeyboardShortcuts } from "./keyboard_shortcuts_modal";

/**
 * The pen binding is built from these letters, joined to "h,p,m,l,g,e", so an entry added here is
 * bound without further work. A letter must not also be the key of a tool action.
 */
const PEN_KEYS: Record<string, PenId> = {
  h: "hand",
  p: "pencil",
  m: "pen",
  l: "highlighter",
  g: "glitter_pen",
  e: "eraser",
};

/** The keys of the page on screen. Those of the object that is selected belong to the canvas. */
export const CanvasKeys = observer(function CanvasKeys() {
  // Escape ends a playing video first; the selection is dropped only by a press when no video
  // plays.
  const editor = useEditor();
  const { canvas, flags } = editor;
  return (
    <>
      <Hotkeys
        keyName="esc"
        onKeyDown={() =>
          canvas.video.playbackVideo ? canvas.video.exit() : canvas.scene?.selection.deselectActiveObjects()
        }
      />
      <Hotkeys
        keyName="=,+,shift+=,-"
        disabled={Boolean(editor.overlay) || editor.hasPageRecording}
        onKeyDown={(key) => zoom(editor, key === "-" ? -1 : 1)}
      />
      {flags.isOn("enable-tool-keyboard-shortcuts") && !editor.overlay && (
        <>
          <ToolKeys />
          <Hotkeys keyName={HELP_KEYS} preventDefault onKeyDown={() => void showKeyboardShortcuts(editor)} />
        </>
      )}
    </>
  );
});

const ToolKeys = observer(function ToolKeys() {
  const editor = useEditor();
  const { canvas } = editor;
  return (
    <>
      {TOOL_ACTIONS.map(
        (action) =>
          action.keys && (
            <Hotkeys
              key={action.keys}
              keyName={action.keys}
              // Else the letter would be the first of the new label.
              preventDefault
              disabled={!isShown(action, editor) || !isEnabled(action, editor)}
              instrument={action.instrument}
              onKeyDown={() => void runAction(editor, action)}
            />
          ),
      )}
      <Hotkeys
        keyName={Object.keys(PEN_KEYS).join()}
        onKeyDown={(key) => {
          const pen = PEN_KEYS[key];
          // The hand needs a canvas that allows selecting; the other pens are chosen without that
          // check.
          if (pen !== "hand" || canvas.canSelect) canvas.selectPen(pen);
        }}
      />
      {canvas.selectedPen !== "hand" && (
        <Hotkeys
          keyName="shift+up,shift+down"
          allowRepeat
          onKeyDown={(key) => canvas.stepPenSize(key === "shift+up" ? 1 : -1)}
        />
      )}
      <Hotkeys
        keyName="cmd+shift+e,ctrl+shift+e"
        preventDefault
        onKeyDown={() => void canvas.confirmEraseAll()}
      />
    </>
  );
});

function zoom({ canvas }: EditorStore, step: 1 | -1): void {
  // A playing video is left before either zoom step. Only zooming in also shows the map.
  canvas.video.exit();
  if (step === 1) {
    canvas.showMap(true);
    canvas.scene?.view.zoomIn();
  } else {
    canvas.scene?.view.zoomOut();
  }
}
