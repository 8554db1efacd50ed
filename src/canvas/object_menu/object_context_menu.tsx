/*
 * Draws what belongs to the current menu mode of the selected object: the collapsed button, the
 * voice recorder, the link editor or the open menus. The mode lives in scene.selection and not
 * here, so a press on the button only sets it to OPEN, and the observer wrapper lets the component
 * follow observable state that it reads while drawing. The shortcuts and the panels share one
 * ObjectMenuActions.
 */
import type { FabricObject } from "fabric";
import { observer } from "mobx-react-lite";
import { useContext, useMemo, useState, type Ref } from "react";
import type { PressEvent } from "../../design/kit/pressable";
import { SizeClassContext } from "../../design/layout/size_class";
import { ColorUtils } from "../../design/theme/color_utils";
import { Colors } from "../../design/theme/colors";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import { isLabel, isResponseFrame, isShape } from "../objects/object_types";
import { ContextMenuMode } from "../scene/context_menu_mode";
import type { Area } from "../scene/object_geometry";
import type { SceneCanvas } from "../scene/scene_canvas";
import type { SceneInputs } from "../scene/scene_inputs";
import { StylePreset } from "../styles/style_preset";
import type { CurrentLook } from "./context_menu_style_options";
import { MenuButton } from "./menu_button";
import { getDropModes, getRowHeight } from "./menu_drop";
import type { MenuAnchor } from "./menu_placement";
import { ObjectHotkeys } from "./object_hotkeys";
import { ObjectLinkEditor } from "./object_link_editor";
import { ObjectMenuActions, refocusTextboxInput } from "./object_menu_actions";
import { buildObjectMenus } from "./object_menus";
import { ObjectVoiceRecorder } from "./object_voice_recorder";
import { OpenMenus } from "./open_menus";
import { isTemplateFlow } from "./template_flow";
import { useReturnOfFocus } from "./use_return_of_focus";

interface ObjectContextMenuProps {
  scene: SceneCanvas;
  inputs: SceneInputs;
  /** The selected one. */
  object: FabricObject;
  anchor: MenuAnchor;
  /** The part of the canvas that no control covers. */
  area: Area;
  menuButtonRef: Ref<HTMLElement>;
}

/** The round button beside the selected object, what opens in its place, and the shortcuts that do the same. */
export default observer(function ObjectContextMenu(props: ObjectContextMenuProps) {
  const { scene, inputs, object, anchor, area, menuButtonRef } = props;
  const { size } = useContext(SizeClassContext);
  // Kept from one drawing to the next, and replaced only when the scene or the selected object
  // changes, since it is bound to both.
  const actions = useMemo(() => new ObjectMenuActions(scene, object), [scene, object]);
  // Built anew at each drawing, because the rows depend on the object as well as on the flags, the
  // recording state and the flow.
  const menus = buildObjectMenus(
    object,
    inputs.flags,
    inputs.screenRecordingState,
    isTemplateFlow(inputs.flowType),
  );
  // Who came with the keyboard goes on with it: in the menu, and on the button once the menu is closed.
  const [usesKeys, setUsesKeys] = useState(false);
  // A later press with a pointer sets it back to false, so the focus follows the latest way of
  // pressing.
  const noteUse = (event: PressEvent) => setUsesKeys(event.type === "keydown");
  useReturnOfFocus(scene);

  // The height is worked out from the number of rows and not measured: eight rows at the medium
  // size give 8 * 54 = 432. Only the main menu counts towards it. The recorder and the link editor
  // get the same drop, so they open to the side where the menu would.
  const drop = getDropModes(anchor, menus.main_menu.length * getRowHeight(size), area, size);
  const drawMode = () => {
    switch (scene.selection.objectContextMenuMode) {
      case ContextMenuMode.COLLAPSED:
        return (
          <MenuButton
            ref={menuButtonRef}
            anchor={anchor}
            focusable={!scene.hasKeyboard}
            autoFocus={usesKeys}
            onPress={(event) => {
              // Noted before the mode changes, because that change replaces this button with the
              // menus, which need to know whether the keyboard opened them.
              noteUse(event);
              scene.selection.changeObjectContextMenuMode(ContextMenuMode.OPEN);
              refocusTextboxInput(object, event);
            }}
          />
        );
      case ContextMenuMode.AUDIO_OPEN:
        return <ObjectVoiceRecorder actions={actions} anchor={anchor} drop={drop} area={area} />;
      case ContextMenuMode.LINK_INSERT:
        return <ObjectLinkEditor actions={actions} anchor={anchor} drop={drop} area={area} />;
      // Takes OPEN and every mode without a case above, such as INSTRUCTIONS_OPEN. A new mode ends
      // up here too unless it gets its own case.
      default:
        return (
          <OpenMenus
            anchor={anchor}
            area={area}
            drop={drop}
            menus={menus}
            actions={actions}
            look={currentLook(object, inputs)}
            // A frame that takes a video already can go on doing so.
            hasReachedVideoMax={inputs.hasReachedVideoMax && !offersVideo(object)}
            usesKeys={usesKeys}
            onUse={noteUse}
          />
        );
    }
  };
  // The shortcuts stand outside drawMode, so they are there in each mode, also while the menu is
  // collapsed.
  return (
    <>
      <ObjectHotkeys actions={actions} />
      {drawMode()}
    </>
  );
});

function offersVideo(object: FabricObject): boolean {
  return isResponseFrame(object) && Boolean((object as KivoraShortcut).toolTypes?.includes("video"));
}

/**
 * The first matching kind decides. Labels and shapes take the preset from the inputs, while a
 * response frame's is read from the object itself. Any other object has no preset, so its colour
 * is black and the remaining fields are undefined.
 */
function currentLook(
  object: FabricObject,
  { labelStylePreset, shapeStylePreset }: Pick<SceneInputs, "labelStylePreset" | "shapeStylePreset">,
): CurrentLook {
  const preset = isLabel(object)
    ? labelStylePreset
    : isResponseFrame(object)
      ? StylePreset.fromFabricObject(object)
      : isShape(object)
        ? shapeStylePreset
        : undefined;
  return {
    color: visibleOnWhite(preset?.getColor() ?? Colors.black),
    currentFont: preset?.getFont(),
    currentAlignment: preset?.getAlignment(),
    currentLabelPattern: preset?.getPattern(),
    currentSelectedShapePattern: preset?.getPresetIdentifier(),
  };
}

const LIGHTEST_PREVIEW = 0.85;

/**
 * Darkens very light colours for the preview: a lightness of 0.95 comes down to 0.85, while one of
 * 0.4 stays as it is. Only the preview's colour changes, not the object's.
 */
function visibleOnWhite(color: string): string {
  return ColorUtils.getLightness(color) < LIGHTEST_PREVIEW
    ? color
    : ColorUtils.setLightness(color, LIGHTEST_PREVIEW);
}
