/*
 * Draws what floats above the canvas for its objects: action buttons, the context menu, status
 * messages and, with a keyboard, key handlers and the focus outline. Each render reads the
 * selection from the scene and works out one anchor, which places the menu and tells the buttons
 * which side it takes. One KeyboardNavigation object lives as long as the component and hands its
 * refs to the buttons, the menu and the question options, so that its key handlers can reach them.
 * Nothing is drawn until the view can follow a canvas.
 */
import type { FabricObject } from "fabric";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { LatePart } from "../../design/dialogs/late_part";
import { Hotkeys } from "../../design/gestures/hotkeys";
import { FadingStatusMessage } from "../../design/kit/fading_status_message";
import { FocusOutline } from "../keyboard/focus_outline";
import { KeyboardNavigation } from "../keyboard/keyboard_navigation";
import { QuestionOptions } from "../keyboard/question_options";
import { useCanvasFocus } from "../keyboard/use_canvas_focus";
import { CornerOverlays } from "../object_buttons/corner_overlays";
import { ObjectActionButtons } from "../object_buttons/object_action_buttons";
import { objectKey } from "../object_buttons/object_key";
import { isPictureOrVideo } from "../objects/object_types";
import type { RelativeCoords } from "../scene/geometry_utils";
import { isObjectFitToCanvas } from "../scene/object_geometry";
import type { SceneCanvas } from "../scene/scene_canvas";
import type { SceneInputs } from "../scene/scene_inputs";
import { getContextMenuPosition, placeBesideLines, type MenuAnchor } from "./menu_placement";
import { isTemplateFlow } from "./template_flow";

/**
 * Loaded through a dynamic import, so the menu's code stays out of the first bundle.
 */
const ObjectContextMenu = lazyComponent(() => import("./object_context_menu"));

interface Props {
  scene: SceneCanvas;
  inputs: SceneInputs;
}

/** The menus, buttons and messages of the page's objects, and the way to them with the keyboard. */
export const ObjectOverlays = observer(function ObjectOverlays({ scene, inputs }: Props) {
  // The initialiser runs once, so the children keep the same refs from render to render. The
  // object stays bound to the scene of the first render.
  const [keyboard] = useState(() => new KeyboardNavigation(scene));
  const { hasKeyboard } = scene;
  const isCanvasFocused = useCanvasFocus(scene);
  // Runs again when hasKeyboard changes, so a keyboard that is noticed later still gets the canvas
  // prepared.
  useEffect(() => {
    if (hasKeyboard) keyboard.prepareCanvas();
  }, [hasKeyboard, keyboard]);

  const { activeObject: object } = scene.selection;
  // A message belongs to the object it was raised for and must not stand over the next one
  // selected. This hook, like those above, has to stay before the early return, as React needs the
  // same hooks in each render.
  useEffect(() => scene.selection.clearStatusMessage(), [scene, object]);

  // At first there is no canvas yet.
  if (!scene.view.followCanvas()) return null;
  // While there is no area, the buttons, the menu and the status message are left out, but the
  // keyboard parts still work.
  const { freeCanvasDimensions: area } = inputs;
  // Undefined without a selection, and also where getContextMenuPosition finds no place. In the
  // second case the menu is missing while the status message can still show.
  const anchor = object ? placeMenu(object, scene, inputs) : undefined;

  // The menu is keyed by its object, so selecting another one mounts a new menu instead of
  // carrying over the state of the last.
  return (
    <>
      {hasKeyboard && (
        <>
          <Hotkeys keyName="tab" allowRepeat onKeyDown={(_, event) => keyboard.focusNext(event)} />
          <Hotkeys keyName="shift+tab" allowRepeat onKeyDown={(_, event) => keyboard.focusPrevious(event)} />
          <Hotkeys keyName="space,enter" onKeyDown={(_, event) => keyboard.activate(event)} />
        </>
      )}
      {area && (
        <ObjectActionButtons
          scene={scene}
          inputs={inputs}
          objects={scene.canvas.getObjects()}
          area={area}
          contextMenuSide={anchor?.side}
          buttonRefs={keyboard.actionButtons}
        />
      )}
      <LatePart name="objectMenu" isSilent isNeeded={Boolean(area && anchor)}>
        {area && object && anchor && (
          <ObjectContextMenu
            key={objectKey(object)}
            scene={scene}
            inputs={inputs}
            object={object}
            anchor={anchor}
            area={area}
            menuButtonRef={keyboard.menuButton}
          />
        )}
      </LatePart>
      {area && object && (
        <CornerOverlays
          fabricObject={object}
          relativeCorner
          center={
            scene.selection.activeObjectStatusMessage && (
              <FadingStatusMessage
                statusMessage={scene.selection.activeObjectStatusMessage}
                onFadeOutStatusMessage={() => scene.selection.clearStatusMessage()}
              />
            )
          }
        />
      )}
      {hasKeyboard && <QuestionOptions objects={scene.canvas.getObjects()} buttonRefs={keyboard.options} />}
      {hasKeyboard && (
        <FocusOutline
          focusedObject={scene.selection.focusedObject}
          activeObject={object}
          hideBorder={!scene.selection.usingKeyboardNavigation || !isCanvasFocused}
        />
      )}
    </>
  );
});

/**
 * Called while ObjectOverlays renders, so the observable values read here, such as the menu mode,
 * make that component render again when they change.
 */
function placeMenu(object: FabricObject, scene: SceneCanvas, inputs: SceneInputs): MenuAnchor | undefined {
  const { zoom } = scene.view.viewport.getVirtualDimensions();
  // The corners are calculated anew instead of read from the object's stored oCoords, so they
  // match its position at this render.
  return getContextMenuPosition(object, {
    coords: object.calcOCoords() as unknown as RelativeCoords,
    isFitToCanvas: isPictureOrVideo(object) && isObjectFitToCanvas(object, inputs.dimensions, zoom),
    besideLines: placeBesideLines(scene, inputs)?.menu,
    area: inputs.freeCanvasDimensions,
    mode: scene.selection.objectContextMenuMode,
    isTemplateFlow: isTemplateFlow(inputs.flowType),
    flags: scene.flags,
  });
}
