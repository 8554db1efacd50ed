import { observableRef, runInAction } from "mobx";
import { WebEvents } from "../../design/events/web_events";
import type { VideoPlaybackData } from "../../canvas";
import type { EditorStore } from "../editor_store";

/** Plays the page's video over the canvas, in its place. */
export class VideoPlayback {
  @observableRef accessor playbackVideo: VideoPlaybackData | undefined;

  /** Where the films of this editing were left. */
  readonly places = new Map<string, number>();

  constructor(private readonly editor: EditorStore) {}

  open(): () => void {
    WebEvents.addListener("viewport:pan:changed", this.exit);
    return () => WebEvents.removeListener("viewport:pan:changed", this.exit);
  }

  readonly enter = (video: VideoPlaybackData): void => runInAction(() => void (this.playbackVideo = video));

  readonly exit = (): void => {
    if (!this.playbackVideo) return;
    runInAction(() => (this.playbackVideo = undefined));
    const { flags, canvas } = this.editor;
    if (flags.isOn("canvas-keyboard-navigation")) canvas.scene?.view.element.focus();
  };

  /** After each load: the page may be another one. */
  followPage(): void {
    const { objects } = this.editor.pages.drawingState!.currentFabricData();
    if (!objects.some(({ videoId }) => videoId === this.playbackVideo?.videoId)) this.exit();
  }
}
