import { observableRef, reaction, runInAction } from "mobx";
import type { CanvasSceneData, SceneCanvas, VideoPlaybackData } from "../../canvas";

/** Plays the page's video over the canvas, in its place. */
export class VideoPlayback {
  @observableRef accessor playbackVideo: VideoPlaybackData | undefined;

  /** Where the films of this editing were left. */
  readonly places = new Map<string, number>();

  constructor(private readonly canvas: { readonly scene: SceneCanvas | undefined }) {}

  open(): () => void {
    // Its place on the screen is that of the page when it began.
    return reaction(() => this.canvas.scene?.view.shownPart, this.exit);
  }

  readonly enter = (video: VideoPlaybackData): void => runInAction(() => void (this.playbackVideo = video));

  readonly exit = (): void => {
    if (!this.playbackVideo) return;
    this.playbackVideo = undefined;
    const { scene } = this.canvas;
    if (scene?.flags.isOn("canvas-keyboard-navigation")) scene.view.element.focus();
  };

  /** After each load: the page may be another one. */
  followPage({ objects }: CanvasSceneData): void {
    if (!objects.some(({ videoId }) => videoId === this.playbackVideo?.videoId)) this.exit();
  }
}
