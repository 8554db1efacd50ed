/*
 * Binds the keys that act on the whole post: undo and redo, arrows, deleting, and adding or
 * duplicating pages. Arrows and deletion have several possible targets, and two helper functions
 * choose one from the editor's current state at each press. Undo, redo and the page commands pause
 * while a caption is written.
 */
import { observer } from "mobx-react-lite";
import { Hotkeys } from "../../design/gestures/hotkeys";
import { useEditor } from "../editor_context";
import type { EditorStore } from "../editor_store";
import { addPage, deletePage, duplicatePage, redo, selectNeighbour, undo } from "../pages/page_operations";

type Direction = "up" | "down" | "left" | "right";

/** Page units. */
const NUDGE = 50;
/**
 * Multiplied by the zoom level before use, unlike the nudge distance.
 */
const PAN = 20;

/**
 * Signs for the shift of the view, opposite to the arrow's direction on the x axis: left is
 * positive, right negative.
 */
const PANS: Record<Direction, [x: number, y: number]> = {
  up: [0, 1],
  down: [0, -1],
  left: [1, 0],
  right: [-1, 0],
};

/** The keys of the post and its pages. */
export const PageKeys = observer(function PageKeys() {
  const editor = useEditor();
  const { canvas } = editor;
  const isWritingCaption = editor.overlay === "caption";
  const hasToolKeys = editor.flags.isOn("enable-tool-keyboard-shortcuts");
  // Returns a handler, so the plain and the shift bindings share one path and differ only in
  // whether confirmation is skipped.
  const removal = (skipConfirmation: boolean) => () => deleteFocused(editor, skipConfirmation);
  return (
    <>
      <Hotkeys
        keyName="ctrl+z,cmd+z"
        allowRepeat
        preventDefault
        disabled={isWritingCaption}
        onKeyDown={() => undo(canvas)}
      />
      <Hotkeys
        keyName="ctrl+shift+z,cmd+shift+z,ctrl+y"
        allowRepeat
        preventDefault
        disabled={isWritingCaption}
        onKeyDown={() => redo(canvas)}
      />
      <Hotkeys
        keyName="up,down,left,right"
        allowRepeat
        onKeyDown={(key, event) => processArrowKey(editor, key as Direction, event)}
      />
      <Hotkeys keyName="delete,backspace" preventDefault onKeyDown={removal(false)} />
      <Hotkeys keyName="shift+delete,shift+backspace" preventDefault onKeyDown={removal(true)} />
      {hasToolKeys && <Hotkeys keyName="`" onKeyDown={editor.toggleTools} />}
      {hasToolKeys && !isWritingCaption && (
        <>
          <Hotkeys keyName="ctrl+m" onKeyDown={() => addPage(canvas)} />
          <Hotkeys
            keyName="ctrl+shift+d,cmd+shift+d"
            preventDefault
            onKeyDown={() => duplicatePage(canvas)}
          />
        </>
      )}
    </>
  );
});

/** Moves the selected object, else the view, else goes to the next page. */
function processArrowKey(editor: EditorStore, key: Direction, event: KeyboardEvent): void {
  const { canvas, navigator, overlay } = editor;
  const { scene } = canvas;
  // Arrows do nothing under an overlay, with the page menu open, during video playback or before
  // there is a scene.
  if (overlay || navigator.isMenuOpen || canvas.video.playbackVideo || !scene) return;
  if (scene.selection.activeObjectIsMovable()) {
    void scene.editing.nudgeActiveObject(key, NUDGE);
    return;
  }
  const zoom = scene.view.zoomLevel;
  if (zoom !== 1) {
    const [x, y] = PANS[key];
    // At zoom 2, the left arrow gives panBy(40, 0): 1 × 20 × 2.
    canvas.scene?.view.panBy(x * PAN * zoom, y * PAN * zoom, event);
    return;
  }
  // While a page is being sorted, arrows must not change the page as well.
  if (navigator.sortingPageId) return;
  // Left and up go back, right and down go forward. The browser's own reaction is stopped only if
  // a neighbour was selected.
  if (selectNeighbour(editor.pages, key === "left" || key === "up" ? -1 : 1)) event.preventDefault();
}

function deleteFocused(editor: EditorStore, skipConfirmation: boolean): void {
  // The page goes only if the navigator has focus and deleting is allowed; otherwise the key falls
  // to the selected object, where skipConfirmation has no effect.
  if (editor.navigator.hasFocus && editor.canDeletePage) void deletePage(editor.pages, skipConfirmation);
  else editor.canvas.scene?.editing.deleteActiveObject();
}
