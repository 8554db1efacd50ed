import { util, type StaticCanvas, type TFiller, type TMat2D } from "fabric";
import { ColorUtils } from "../../design/theme/color_utils";
import { THUMBNAIL_IMAGE } from "../page_format/page_utils";
import { KivoraCanvas } from "./kivora_canvas";
import { getBackgroundImage, glowOf, type Area, type Size } from "./object_geometry";

/** The pixels of a whole picture, whatever the size of the canvas: 1920 by 1080. */
const FULL_PIXELS = 2073600;
const WHITE = "rgba(255, 255, 255, 1)";
/** Around the page, as a share of its width: words and frames at its edge would look cut off. */
const AIR = 0.05;

interface RenderedPageImage {
  /** A JPEG data URL. */
  imageUrl: string;
  /** Canvas pixels: the picture itself is larger or smaller. */
  width: number;
  height: number;
  loadImage(): Promise<HTMLImageElement>;
}

export interface CompositeImageData {
  /** The page without the empty margins beside a picture that fills it. */
  cropped: RenderedPageImage;
  uncropped: RenderedPageImage;
  /** Canvas pixels per page unit. */
  scale: number;
}

interface PageViewport {
  getVirtualDimensions(): Size & { zoom: number };
  getFullScreenViewportTransform(): TMat2D | undefined;
}

/** The whole page as a picture, also while it is zoomed in. */
export function generateCompositeImageData(
  canvas: StaticCanvas,
  viewport: PageViewport,
  forThumbnail = false,
): CompositeImageData {
  const page = viewport.getVirtualDimensions();
  const isCropped =
    !hasColoredBackground(canvas.backgroundColor) && getBackgroundImage(canvas, page) !== null;
  const { viewportTransform } = canvas;
  const wholeView = viewport.getFullScreenViewportTransform() ?? viewportTransform;
  const isOnScreen =
    canvas instanceof KivoraCanvas &&
    canvas.showsOnlyThePage &&
    String(wholeView) === String(viewportTransform);
  const paint = forThumbnail && isOnScreen ? copyFromScreen : drawAnew;
  canvas.viewportTransform = wholeView;
  canvas.isDrawingThumbnail = forThumbnail;
  try {
    const hasOwnShape = Boolean(canvas.kivoraPageSettings?.fixedAspectRatio);
    const whole = forThumbnail || hasOwnShape ? canvas : filledArea(canvas, page.zoom);
    const uncropped = renderArea(canvas, whole, forThumbnail, paint);
    const pageArea = { width: page.width * page.zoom, height: page.height * page.zoom };
    const cropped = isCropped ? renderArea(canvas, pageArea, forThumbnail, paint) : uncropped;
    return { cropped, uncropped, scale: page.zoom };
  } finally {
    canvas.viewportTransform = viewportTransform;
    canvas.isDrawingThumbnail = false;
  }
}

/**
 * Upright screens show a page between two empty halves, with which nobody could read it in a journal. Its middle stays that
 * of the picture: what lies over it is placed from there. At its sides the paper goes on beyond the canvas.
 */
function filledArea(canvas: StaticCanvas, zoom: number): Size {
  const ends = canvas.getObjects().map((object) => {
    const { top, height } = object.getClippedBoundingRect();
    return height && Math.max(-top, top + height) + glowOf(object);
  });
  const air = 2 * AIR * canvas.width;
  const height = 2 * Math.max(...ends) * zoom + air;
  return height < canvas.height ? { width: canvas.width + air, height } : canvas;
}

function hasColoredBackground(background: TFiller | string): boolean {
  if (!background || typeof background !== "string") return Boolean(background);
  try {
    return ColorUtils.toRgbaString(background) !== WHITE;
  } catch {
    return true;
  }
}

type Paint = (canvas: StaticCanvas, area: Area, multiplier: number) => HTMLCanvasElement;

const drawAnew: Paint = (canvas, { x: left, y: top, width, height }, multiplier) =>
  canvas.toCanvasElement(multiplier, { width, height, left, top });

/** Drawn again for its thumbnail, a full page would hold up the next stroke. */
const copyFromScreen: Paint = (canvas, { x, y, width, height }, multiplier) => {
  const picture = Object.assign(util.createCanvasElement(), {
    width: width * multiplier,
    height: height * multiplier,
  });
  const context = picture.getContext("2d")!;
  const scale = canvas.getRetinaScaling();
  context.imageSmoothingQuality = "high";
  context.drawImage(
    canvas.lowerCanvasEl,
    x * scale,
    y * scale,
    width * scale,
    height * scale,
    0,
    0,
    picture.width,
    picture.height,
  );
  return picture;
};

function renderArea(
  canvas: StaticCanvas,
  area: Size,
  forThumbnail: boolean,
  paint: Paint,
): RenderedPageImage {
  const width = Math.floor(area.width);
  const height = Math.floor(area.height);
  const multiplier = forThumbnail
    ? Math.max(THUMBNAIL_IMAGE.height / height, THUMBNAIL_IMAGE.width / width)
    : Math.sqrt(FULL_PIXELS / (width * height));
  const x = Math.round((canvas.width - width) / 2);
  const y = Math.round((canvas.height - height) / 2);
  const picture = paint(canvas, { x, y, width, height }, multiplier);
  const imageUrl = picture.toDataURL("image/jpeg", 0.95);
  // Browsers free the memory of a canvas late, but at once when it has no size.
  picture.width = picture.height = 0;
  return { imageUrl, width, height, loadImage: () => loadImage(imageUrl) };
}

async function loadImage(url: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = url;
  await image.decode();
  return image;
}
