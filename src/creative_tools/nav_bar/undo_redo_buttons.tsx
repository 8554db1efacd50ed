/*
 * Shows undo and redo in the nav bar and runs them on the editor's canvas. The pages store tells
 * whether there is a step to take in either direction, and the bar's own flag can disable both
 * buttons on top of that.
 */
import { observer } from "mobx-react-lite";
import { ImageAssets } from "../../design/pictures/image_assets";
import { useEditor } from "../editor_context";
import { redo, undo } from "../pages/page_operations";
import { NavBarIconButton } from "./nav_bar_icon_button";

const { Icons } = ImageAssets;

interface Props {
  isLight: boolean;
  isDisabled: boolean;
}

/** Strokes change them, and nothing else in the bar. */
export const UndoRedoButtons = observer(function UndoRedoButtons({ isLight, isDisabled }: Props) {
  const { canvas, pages } = useEditor();
  // Read in this observer and not in the bar, so a change of either redraws these two buttons and
  // leaves the rest of the bar alone.
  const { canUndo, canRedo } = pages;
  return (
    <>
      <NavBarIconButton
        testID=":undo-button"
        label="Undo"
        icons={[Icons.undo_black, Icons.undo_white, Icons.undo_grey]}
        instrument="CreativeTools:Undo"
        isLight={isLight}
        isDisabled={isDisabled || !canUndo}
        onPress={() => undo(canvas)}
      />
      <NavBarIconButton
        testID=":redo-button"
        label="Redo"
        icons={[Icons.redo_black, Icons.redo_white, Icons.redo_grey]}
        instrument="CreativeTools:Redo"
        isLight={isLight}
        isDisabled={isDisabled || !canRedo}
        onPress={() => redo(canvas)}
      />
    </>
  );
});
