import type { CanvasSceneData } from "../page_format/canvas_scene_data";

/** A page's screen recording. */
export interface VideoData {
  videoId?: string | null;
  videoUrl?: string | null;
  videoDuration?: number | null;
  thumbnailUrl?: string | null;
  /** Only while it isn't saved yet. */
  mimeType?: string;
}

/** A page's caption, in words and as a voice recording. */
export interface CaptionData {
  text: string | null;
  audio: { audioUrl?: string | null; [field: string]: unknown } | null;
  audioCaptionDuration: number | null;
  audioId?: string | null;
}

export interface PageData {
  fabricData: CanvasSceneData;
  videoData: VideoData | null;
  captionData: CaptionData;
  /** What links to this page point to. It stays with the page when pages are reordered. */
  linkRefId?: string;
  /** Changed in this history. */
  isDirty?: boolean;
  /** Came in changed, or without an id, or got its link id after loading. */
  overrideIsDirty?: boolean;
}

/** A page as autosave stores it and as the editor opens it. */
export interface PageRecord extends Omit<PageData, "overrideIsDirty"> {
  id: string;
}

const PAGE_ID_PREFIX = "item_page.";

export function generatePageId(): string {
  return PAGE_ID_PREFIX + crypto.randomUUID();
}

export function generateLinkRefId(): string {
  return crypto.randomUUID();
}

export function isPageId(value: unknown): value is string {
  return typeof value === "string" && value.startsWith(PAGE_ID_PREFIX);
}

export function isValidSceneData(value: unknown): value is CanvasSceneData {
  return Array.isArray((value as CanvasSceneData | null | undefined)?.objects);
}

export function emptySceneData(): CanvasSceneData {
  return { backgroundColor: "#ffffff", objects: [] };
}

export function emptyCaption(): CaptionData {
  return { text: null, audio: null, audioCaptionDuration: null };
}

/** A new one each time: pages never share what they start from. */
export function emptyPageData(): PageData {
  return {
    fabricData: emptySceneData(),
    videoData: null,
    captionData: emptyCaption(),
    linkRefId: generateLinkRefId(),
  };
}
