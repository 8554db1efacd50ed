import type { CompositeImageMap } from "../../core/records/item";
import type { CanvasSceneData } from "../../canvas";

/** The picture of a page, made when the page was left or finished. */
export interface SerializedPage {
  /** A JPEG data URL, or the address of a photo that is the whole page. */
  compositeImageDataUrl: string;
  /** Where the uploader knows that photo by. */
  photoUrl?: string;
  /** Canvas pixels: the picture itself has more. */
  width: number;
  height: number;
  /** Canvas pixels per page unit. Unknown for pictures from an earlier step of the same editing. */
  scale?: number;
  /** Stands in for the scale then. */
  compositeImageMap?: CompositeImageMap;
  /** Some words on it may be written in another font than theirs, which was still on its way. */
  lacksFonts?: boolean;
  /** What it shows. Once the page has other data, the picture is out of date. */
  fabricData: CanvasSceneData;
}
