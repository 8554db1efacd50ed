import type { FabricObject } from "fabric";
import { observable, observableRef } from "mobx";

/** What the menu of the shown object shows. */
export const ContextMenuMode = {
  OPEN: "open",
  /** Only its round button. */
  COLLAPSED: "collapsed",
  LINK_INSERT: "link_insert",
  AUDIO_OPEN: "audio_open",
  STYLE_OPEN: "style_open",
  TOOL_OPEN: "tooltype_open",
  ORDER_OPEN: "order_open",
  LOCK_OPEN: "lock_open",
  INSTRUCTIONS_OPEN: "instructions_open",
} as const;

export type ContextMenuMode = (typeof ContextMenuMode)[keyof typeof ContextMenuMode];

export interface StatusMessage {
  text: string;
  /** Milliseconds. */
  duration: number;
}

/** What is drawn over the canvas. Objects of the canvas are held as they are: nothing may wrap them. */
export class SceneState {
  /** The object whose menu and overlays are shown; none while the selected one is moved, resized or typed into. */
  @observableRef accessor activeObject: FabricObject | null = null;
  @observable accessor objectContextMenuMode: ContextMenuMode = ContextMenuMode.COLLAPSED;
  @observable accessor startVoiceRecorderOnMount: boolean | undefined = undefined;
  @observable accessor shouldActionButtonsShow = true;
  @observable accessor isDrawingOnCanvas = false;
  @observableRef accessor playbackAudioObject: FabricObject | null = null;
  @observableRef accessor activeObjectStatusMessage: StatusMessage | undefined = undefined;

  /** The object that the keyboard has reached. */
  @observableRef accessor focusedObject: FabricObject | null = null;
  @observable accessor usingKeyboardNavigation = false;
  @observable accessor accessibilitySettingsChanged = false;

  /** Raised whenever something on the canvas or its view changed. */
  @observable accessor canvasRevision = 0;

  /** For components that read from the canvas itself: they are drawn again when it changes. */
  followCanvas(): number {
    return this.canvasRevision;
  }
}
