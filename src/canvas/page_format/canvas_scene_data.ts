import type { KivoraLink } from "../links/kivora_link";
import type { KivoraGroupType } from "./group_types";

/** A colour, or the record of a gradient or pattern. */
export type SavedFill = string | Record<string, unknown>;

/** What a page of a post is in its saved form: the record of the scene graph with Kivora's own objects and properties. */
export interface CanvasSceneData {
  /** Of the scene graph's library. */
  version?: string;
  /** In stacking order, the lowest first. */
  objects: SavedObject[];
  /** The scene graph's own name for the background colour, always the same as `backgroundColor` on a page saved here. */
  background?: SavedFill;
  backgroundColor?: SavedFill;
  kivoraPageSettings?: PageSettings;
  /** The canvas in page units at the moment of saving; absent on a page that was never shown. */
  width?: number;
  height?: number;
}

export interface PageSettings {
  /** Width over height; 0 or absent leaves the page free. */
  fixedAspectRatio?: number;
  /** Whether a student may delete the page of an activity. */
  canDelete?: boolean;
  /** Somebody has added it to a worksheet, and writes as on a page of their own. */
  isAdded?: boolean;
}

export interface SavedObject {
  type: string;
  left?: number;
  top?: number;
  width?: number;
  height?: number;
  scaleX?: number;
  scaleY?: number;
  angle?: number;
  originX?: string | number;
  originY?: string | number;
  /** The children of a group. */
  objects?: SavedObject[];
  clipPath?: SavedObject | null;

  erasable?: boolean;
  kivoraLockStatus?: string;
  kivoraLink?: KivoraLink | null;
  kivoraAltText?: string | null;
  kivoraIsAccessible?: boolean;
  kivoraImplicitBounds?: boolean;
  kivoraGroupType?: KivoraGroupType;
  kivoraShapeId?: string | null;
  infiniteClone?: boolean;
  createdFromShortcutToolTypes?: string[];

  /** Addresses stay out of uploads and come back from the service, which finds them by their storage ids. */
  src?: string;
  src_S3id?: string | null;
  audioSrc?: string | null;
  audioSrc_S3id?: string | null;
  videoSrc?: string | null;
  videoSrc_S3id?: string | null;
  videoId?: string | null;
  /** For a video, where it came from. */
  origin?: string | null;
  captions?: { languageCode: string; captionSrc?: string; captionSrc_S3id?: string }[];

  text?: string;
  fontFamily?: string;

  questionId?: string | null;
  labelForQuestionId?: string | null;
  responseForQuestionId?: string | null;

  toolTypes?: string[];
  guid?: number | null;

  [property: string]: unknown;
}

/** Stored pages are other people's input: some hold a null among their objects. */
export function isRecord(value: unknown): value is SavedObject {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
