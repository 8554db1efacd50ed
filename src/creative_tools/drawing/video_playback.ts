import { observableRef, reaction, runInAction } from "mobx";
import type { VideoPlaybackData } from "../../canvas";
import type { EditorStore } from "../editor_store";

/** Plays the page's video over the canvas, in its place. */
export class VideoPlayback {
  @observableRef accessor playbackVideo: VideoPlaybackData | undefined;

  /** Where the films of this editing were left. */
  readonly places = new Map<string, number>();

  constructor(private readonly editor: EditorStore) {}

  open(): () => void {
    // Its place on the screen is that of the page when it began.
    return reaction(() => this.editor.canvas.scene?.view.shownPart, this.exit);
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
