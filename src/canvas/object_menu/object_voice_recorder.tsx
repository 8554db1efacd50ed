import { isResponseFrame } from "../objects/object_types";
import type { Area } from "../scene/object_geometry";
import { ContextMenuMode } from "../scene/context_menu_mode";
import { getPanelCenter, type DropModes } from "./menu_drop";
import type { MenuAnchor } from "./menu_placement";
import type { ObjectMenuActions } from "./object_menu_actions";

interface Props {
  actions: ObjectMenuActions;
  anchor: MenuAnchor;
  drop: DropModes;
  area: Area;
}

const PANEL_WIDTH = 300;
const PANEL_HEIGHT = 140;

/** Records the voice of an object, plays it and takes it away. */
export function ObjectVoiceRecorder({ actions, anchor, drop, area }: Props) {
  const { scene, object } = actions;
  const { ObjectVoiceRecorderPopover, onPressUploadAudio, onSpeaking } = scene.inputs;
  if (!ObjectVoiceRecorderPopover) return null;

  const close = () => scene.selection.changeObjectContextMenuMode(ContextMenuMode.COLLAPSED);
  // The recorder lies over the whole window, not only over the canvas.
  const canvas = scene.canvas.upperCanvasEl.getBoundingClientRect();
  const lowest = area.y + area.height - PANEL_HEIGHT;
  const above = Math.min(...Object.values(object.calcOCoords()).map(({ y }) => y)) - PANEL_HEIGHT;
  // The object stays in sight, unless it fills the page.
  const top = anchor.y > lowest && above >= area.y ? above : Math.max(Math.min(anchor.y, lowest), area.y);
  return (
    <ObjectVoiceRecorderPopover
      originalAudio={object.audioSrc ?? undefined}
      startVoiceRecorderOnMount={scene.selection.startVoiceRecorderOnMount}
      onSave={(voice) => void actions._uploadAudio(voice)}
      onExit={close}
      onSpeaking={onSpeaking}
      onPressUpload={(event) => onPressUploadAudio?.(event, (voice) => void actions._uploadAudio(voice))}
      onStoppedRecording={(isCancelled) => {
        // In a frame the recording began at once: whoever breaks it off wants nothing more here.
        if (isCancelled && isResponseFrame(object)) close();
      }}
      style={{
        position: "absolute",
        top: canvas.top + top,
        left: canvas.left + getPanelCenter(anchor.x, drop, PANEL_WIDTH, canvas.width),
        transform: "translateX(-50%)",
      }}
    />
  );
}
