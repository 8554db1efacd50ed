/*
 * Draws controls over the canvas for the active object and passes their input to the scene's
 * editing. Shift with an arrow key becomes a nudge once the prefix is cut off, so "shift+left"
 * gives "left". The rotate button is no observer itself: it follows the scene because it renders
 * again with its parent.
 */
import { observer } from "mobx-react-lite";
import { Hotkeys } from "../../design/gestures/hotkeys";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { ImageAssets } from "../../design/pictures/image_assets";
import { placeBesideLines, TURN_BUTTON_TOP } from "../object_menu/menu_placement";
import { toolButtonStateStyles, toolButtonStyles } from "../styles/tool_button_styles";
import { averagePosition } from "./geometry_utils";
import type { SceneCanvas } from "./scene_canvas";
import type { NudgeDirection } from "./scene_editing";
import type { SceneInputs } from "./scene_inputs";

interface Props {
  scene: SceneCanvas;
  inputs: SceneInputs;
}

/** What lies over the canvas for the shown object. */
export const SceneOverlays = observer(function SceneOverlays({ scene, inputs }: Props) {
  // Stands before the early return, so it runs on each render, also while nothing is active.
  scene.view.followCanvas();
  // Without the free area the shortcuts go too, not only the button.
  if (!scene.selection.activeObject || !inputs.freeCanvasDimensions) return null;
  return (
    <>
      <Hotkeys
        keyName="shift+up,shift+down,shift+left,shift+right"
        allowRepeat
        disabled={!scene.selection.activeObjectIsMovable()}
        onKeyDown={(shortcut) =>
          scene.editing.nudgeActiveObject(shortcut.slice("shift+".length) as NudgeDirection)
        }
      />
      {scene.editing.canRotateBackground && <RotateBackgroundButton scene={scene} inputs={inputs} />}
    </>
  );
});

/** A picture that fills the page has no room for handles, and is mostly locked. */
function RotateBackgroundButton({ scene, inputs }: Props) {
  // Can't be null here: the parent renders this button only after its own check.
  const object = scene.selection.activeObject!;
  // Without a place beside lines, the button goes midway between the left and right middle
  // handles: at x 100 and 500, left is 300.
  const { x: left, y: top } = placeBesideLines(scene, inputs)?.turn ?? {
    x: averagePosition([object.oCoords.ml, object.oCoords.mr]).x,
    y: TURN_BUTTON_TOP,
  };
  return (
    <ToolImageButton
      testID=":rotate-background-image"
      accessibilityLabel="Rotate Background Image"
      imageSrc={ImageAssets.Icons.rotate90_black_v2}
      // The picture turns the other way round.
      imageProps={{ style: [toolButtonStyles.backgroundImageRotateIcon, { transform: "scaleX(-1)" }] }}
      style={[toolButtonStyles.objectButton, { left, top }]}
      hoverStyle={toolButtonStateStyles.blueShadow}
      activeStyle={toolButtonStateStyles.blueShadow}
      onPress={() => scene.editing.rotateObject(object)}
    />
  );
}
