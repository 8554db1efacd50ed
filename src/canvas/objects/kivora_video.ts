import { FabricImage, classRegistry, type TPointerEvent, type XY } from "fabric";
import { Colors } from "../../design/theme/colors";
import type { SavedObject } from "../page_format/canvas_scene_data";
import { registerCustomProperties } from "../page_format/custom_properties";
import { getScaledDimensions, type Area } from "../scene/object_geometry";
import { objectIsMovable } from "./lock_status";

/** What a player needs to play a video in its place on the canvas. */
export interface VideoPlaybackData extends Area {
  videoId?: string | null;
  videoSrc?: string | null;
  videoS3Id?: string | null;
  isTranscoding?: boolean;
  captions?: SavedObject["captions"];
  angle: number;
}

/** A video on a page: its poster with a play button. */
export class KivoraVideo extends FabricImage {
  static override type = "kivoraVideo";

  /** While true no play button is drawn, on any canvas. */
  static hideAllPlayButtons = false;
  /** While a recording runs nothing else plays. */
  static disablePlayButtons = false;

  declare videoSrc?: string | null;
  declare videoSrc_S3id?: string | null;
  declare videoId?: string | null;
  /** Where the video came from. */
  declare origin?: string | null;
  declare captions?: SavedObject["captions"];
  /** Told by the service. */
  declare is_transcoding?: boolean;

  getPlaybackData(): VideoPlaybackData {
    return {
      videoId: this.videoId,
      videoSrc: this.videoSrc,
      videoS3Id: this.videoSrc_S3id,
      isTranscoding: this.is_transcoding,
      captions: this.captions,
      ...getScaledDimensions(this),
    };
  }

  isPointInPlayButton({ x, y }: XY): boolean {
    const reach = this.#playButtonRadius() * this.scaleX;
    const center = this.getCenterPoint();
    return Math.abs(x - center.x) < reach && Math.abs(y - center.y) < reach;
  }

  onMouseMove(event: Event, isBeingMoved: boolean): void {
    if (isBeingMoved || !this.canvas) return;
    const isOnButton = this.isPointInPlayButton(this.canvas.getScenePoint(event as TPointerEvent));
    this.hoverCursor = isOnButton ? "pointer" : objectIsMovable(this) ? "move" : "default";
  }

  override _render(context: CanvasRenderingContext2D): void {
    super._render(context);
    if (!KivoraVideo.hideAllPlayButtons) drawPlayButton(context, this.#playButtonRadius());
  }

  /** In proportion to the video, but neither tiny nor huge on the screen. */
  #playButtonRadius(): number {
    if (!this.canvas) return Math.min(this.width, this.height) / 8;
    const { tl, br } = this.canvas.vptCoords;
    const usedSize = (size: number, scale: number, visible: number) =>
      Math.min(Math.max(size, visible / (8 * scale)), visible / (1.5 * scale));
    const width = usedSize(this.width, this.scaleX, br.x - tl.x);
    const height = usedSize(this.height, this.scaleY, br.y - tl.y);
    return Math.min(width, height) / 8;
  }
}

KivoraVideo.prototype.lockUniScaling = true;
classRegistry.setClass(KivoraVideo);
registerCustomProperties(KivoraVideo, {
  videoSrc: null,
  videoSrc_S3id: null,
  videoId: null,
  origin: null,
  captions: Object.freeze([]),
});

function drawPlayButton(context: CanvasRenderingContext2D, radius: number): void {
  context.save();
  context.globalAlpha = 1;
  context.fillStyle = Colors.white;
  context.shadowColor = Colors.darkGray;
  context.shadowBlur = 7;
  context.beginPath();
  context.arc(0, 0, radius, 0, 2 * Math.PI);
  context.fill();

  context.shadowColor = Colors.transparent;
  context.fillStyle = context.strokeStyle = Colors.trueBlack;
  // The rounded corners come from the stroke around a smaller triangle.
  const corner = radius / 16;
  const reach = radius / 2 - 2 * corner;
  context.lineJoin = "round";
  context.lineWidth = 2 * corner;
  context.beginPath();
  for (const angle of [0, (2 * Math.PI) / 3, (4 * Math.PI) / 3]) {
    context.lineTo(reach * Math.cos(angle), reach * Math.sin(angle));
  }
  context.closePath();
  context.fill();
  context.stroke();
  context.restore();
}
