import type { AssetData } from "../core/assets/asset_data";
import type { FinishedVoice } from "../media";
import type { LocalizationKey } from "../strings";
import type { CompositeImageMap, ItemComment, ItemPageRecord, ItemPermissions } from "../core/records/item";
import type {
  AssetOptions,
  CanvasSceneData,
  CaptionData,
  DrawingState,
  LabelEditingData,
  PageRecord,
  QuestionMap,
  QuestionResponseMap,
  VideoData,
} from "../canvas";

/** What a post's editor and the screen around it give each other. */
export interface CreativeToolsHost {
  /** Gets the function that collects the finished pages while the editor is there, and nothing when it goes. */
  onGetItemUploadData?(collect?: (s3IdsByAssetUrl: StorageIds) => ItemUploadData): void;
  /** The same for the question whether leaving would lose anything. */
  onIsDrawingStateEmpty?(isEmpty?: () => boolean): void;
  /** Gets the whole work after every change. */
  autosaveDrawing?(work: CanvasWork): void;
  /** Gets the function with which the editor tells at once what it would tell a little later. */
  onTellLatest?(tellLatest?: () => void): void;
  /** Work that was interrupted: the editor goes on with it. */
  recoveredAutosaveData?: RecoveredAutosaveData | null;

  /** What the host kept of this editing, to come back to it from a later step. */
  keptState?: DrawingState | null;
  keptPictures?: Record<string, Partial<CompositeImageEntry>> | null;
  keptPictureMaps?: Record<string, CompositeImageMap> | null;

  /** The post to edit. */
  editedItem?: EditedItem | null;
  /** It stands in a journal already, and stays there as it is when one leaves. */
  isChange?: boolean;
  /** Media that the host has already: photos become pages, the others come onto the first one. */
  uploadedImages?: PagePhoto[] | null;
  uploadedVideo?: HandedOverVideo | null;
  uploadedAudio?: { assetUrl: string; audioUrl?: string } | null;

  onExit(event: unknown, skipConfirmation: boolean): void;
  /** Leaves the work on the device, where somebody else than its author may have it open. */
  onKeepForLater?(): void;
  /** The host's own check before a post is finished. */
  validateItem?(): Promise<boolean>;
  onDone?(event?: unknown): void | Promise<void>;
  onSaveDraft?(event?: unknown): void | Promise<void>;
  onViewInstructions?(): void;
  /** Types the text of a label in a field of the host, and answers it. */
  editTextLabel?(label: LabelEditingData): Promise<string>;
  /** That field can go. */
  hideCanvasLabel?(): void;
  updateWindowTitle?(title: LocalizationKey): void;

  /** Without one the post can't be discussed here. */
  discussion?: Discussion;

  /** The activity that the post answers. */
  promptObj?: AnsweredActivity | null;
  /** "prompt" while an activity's template is made. */
  attachmentTargetType?: string | null;
  /** The kind of post that was chosen. */
  initialSelectedCreativeTool?: string | null;
  videoResolution?: "sd" | "hd";
  hiddenNavBarButtons?: readonly NavBarButton[] | null;
  creativeFlowType?: string | null;
}

export type NavBarButton =
  | "exit"
  | "zoom"
  | "showHideTools"
  | "undoRedo"
  | "promptInstructions"
  | "comments"
  | "saveDraft"
  | "done";

/** Storage ids by the address that a file has on this page. */
export type StorageIds = Readonly<Record<string, string | undefined>>;

/** As much of a post as the editor reads. */
export interface EditedItem {
  item_id?: string;
  in_response_to_prompt_id?: string;
  pages?: { objects: EditedPage[] };
  questions?: Record<string, object>;
  question_responses?: Record<string, object>;
  /** Somebody else has made it. */
  isByOthers?: boolean;
  permissions?: Partial<ItemPermissions>;
}

/**
 * What people say about the post. It is the host's, so that what is written and decided here holds everywhere at once. Deeds
 * resolve to false when nothing has changed, which the person knows then.
 */
export interface Discussion {
  readonly comments: readonly ItemComment[];
  readonly newComment: WrittenWords;
  changeOf(comment: ItemComment): WrittenWords;
  /** Rejects with an `ApiError`. The same voice can be sent again. */
  addVoice(voice: FinishedVoice): Promise<void>;
  approve(comment: ItemComment): Promise<boolean>;
  delete(comment: ItemComment): Promise<boolean>;
}

/** What somebody has begun to write, here or elsewhere. It is kept until it has arrived. */
export interface WrittenWords {
  readonly text: string;
  readonly maxLength: number;
  readonly isBegun: boolean;
  /** On its way. */
  readonly isBusy: boolean;
  write(text: string): void;
  drop(): void;
  send(): Promise<boolean>;
}

/** Pages of older posts have no id. */
export type EditedPage = Partial<Omit<ItemPageRecord, "canvas_json">> & { canvas_json?: CanvasSceneData };

export interface AnsweredActivity {
  prompt_id?: string;
  template_item_id?: string | null;
  template_item?: object | null;
  preview_item?: { versioned_asset_base_url?: string } | null;
}

export interface PagePhoto {
  imgUrl: string;
  s3id?: string;
  originalSource?: string;
}

export interface HandedOverVideo extends AssetData {
  options?: AssetOptions;
}

/** A page as a picture. Width and height are those of the page on screen; the picture has more pixels. */
export interface CanvasWork {
  pages: readonly PageRecord[];
  compositeImageURLs: Record<string, CompositeImageEntry>;
  compositeImageScaleMappings: Record<string, number | undefined>;
  currentPageId: string | undefined;
  /** A film or a voice that still goes on, as far as it has come. */
  recording: Blob | undefined;
  questions: QuestionMap;
  questionResponses: QuestionResponseMap;
}

export interface CompositeImageEntry {
  url: string;
  width: number;
  height: number;
}

export interface RecoveredAutosaveData {
  pageData: PageRecord[];
  currentPageId?: string;
  compositeImageURLs?: Record<string, CompositeImageEntry>;
  compositeImageScaleMappings?: Record<string, number | undefined>;
  recording?: Blob;
  questions?: QuestionMap;
  questionResponses?: QuestionResponseMap;
}

/** What the host collects when the post is finished. */
export interface ItemUploadData {
  canvasItemData?: CanvasUploadData;
  canvasCachedDrawingState?: DrawingState;
}

export interface CanvasUploadData {
  sortedPageIds: string[];
  pages: Record<string, PageUploadData | { action: "keep" }>;
  deletedPages: string[];
}

export interface PageUploadData {
  action: "update";
  /** A data URL, or the address of the picture that the page came with. */
  compositeImageDataUrl?: string;
  /** Of a picture that is just a photo, and has gone up as such. */
  photoId?: string;
  width: number;
  height: number;
  linkRefId?: string;
  compositeImageMap: CompositeImageMap;
  fabricData: CanvasSceneData;
  videoData: VideoData | null;
  captionData: CaptionData;
}
