/*
 * Works out, from the selected object and the scene's inputs, what the menu needs: its rows, its
 * actions, the current look and whether another video is refused. It keeps no state, and the props
 * it doesn't use itself, such as the anchor and the area, are passed on as they came.
 */
import type { FabricObject } from "fabric";
import { useMemo, type Ref } from "react";
import { ColorUtils } from "../../design/theme/color_utils";
import { Colors } from "../../design/theme/colors";
import { isLabel, isResponseFrame, isShape } from "../objects/object_types";
import type { Area } from "../scene/object_geometry";
import type { SceneCanvas } from "../scene/scene_canvas";
import type { SceneInputs } from "../scene/scene_inputs";
import type { KivoraShortcut } from "../frames/kivora_shortcut";
import { StylePreset } from "../styles/style_preset";
import type { CurrentLook } from "./context_menu_style_options";
import type { MenuAnchor } from "./menu_placement";
import { ObjectContextMenu } from "./object_context_menu";
import { ObjectHotkeys } from "./object_hotkeys";
import { ObjectMenuActions } from "./object_menu_actions";
import { buildObjectMenus } from "./object_menus";
import { isTemplateFlow } from "./template_flow";

interface ObjectContextMenuContainerProps {
  scene: SceneCanvas;
  inputs: SceneInputs;
  activeObject: FabricObject;
  anchor: MenuAnchor;
  area: Area;
  menuButtonRef?: Ref<HTMLElement>;
  manuallyManagesButtonFocus?: boolean;
}

/** The menu of the selected object, and the shortcuts that do the same. */
export default function ObjectContextMenuContainer({
  scene,
  inputs,
  activeObject,
  ...props
}: ObjectContextMenuContainerProps) {
  // One instance serves both the shortcuts and the menu, and selecting another object makes a new
  // one.
  const actions = useMemo(() => new ObjectMenuActions(scene, activeObject), [scene, activeObject]);
  const menus = buildObjectMenus(
    activeObject,
    inputs.flags,
    inputs.screenRecordingState,
    isTemplateFlow(inputs.flowType),
  );
  // The computed props come after the spread, so they win over a passed one of the same name.
  return (
    <>
      <ObjectHotkeys actions={actions} />
      <ObjectContextMenu
        {...props}
        menus={menus}
        actions={actions}
        look={currentLook(activeObject, inputs)}
        // A frame that takes a video already can go on doing so.
        hasReachedVideoMax={inputs.hasReachedVideoMax && !offersVideo(activeObject)}
      />
    </>
  );
}

/**
 * The kind is tested before the cast, and a frame without toolTypes counts as offering no video.
 */
function offersVideo(object: FabricObject): boolean {
  return isResponseFrame(object) && Boolean((object as KivoraShortcut).toolTypes?.includes("video"));
}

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
  // Without a preset only the colour has a fallback, and the other fields stay undefined.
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
 * A colour below the limit is returned unchanged. From the limit upwards it is set to exactly
 * 0.85, so white becomes a light grey.
 */
function visibleOnWhite(color: string): string {
  return ColorUtils.getLightness(color) < LIGHTEST_PREVIEW
    ? color
    : ColorUtils.setLightness(color, LIGHTEST_PREVIEW);
}
