/** What a group on a page is for. */
export const KIVORA_GROUP_TYPE = {
  OTHER: "other",
  /** A drawing from the shape picker. */
  SHAPE: "shape",
  /** A drawing layer: pen strokes. */
  DRAWING: "drawing",
  /** Strokes of the eraser, inside a clip path. */
  ERASER: "eraser",
  /** The clip path of an object that had none before something of it was erased. */
  ERASER_CONTAINER: "eraserContainer",
  /** A clip path that cuts an object off at the edges of the page. */
  VIEWPORT_CLIPPING: "viewportClipping",
} as const;

export type KivoraGroupType = (typeof KIVORA_GROUP_TYPE)[keyof typeof KIVORA_GROUP_TYPE];
