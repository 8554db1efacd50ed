import type { Canvas, FabricObject } from "fabric";
import type { ComponentType, CSSProperties, Ref } from "react";
import type { PressEvent } from "../../design/kit/pressable";
import type { LinkDetails, LinkType, RelativeLinkType } from "../links/kivora_link";
import type { StylePreset } from "../styles/style_preset";
import type { ContextMenuItem } from "./menu_items";
import type { ScreenRecordingState } from "./object_menus";

/** A voice as it comes from a recorder or a file. Without an address it was deleted. */
export interface ObjectVoice {
  audioUrl?: string;
  [field: string]: unknown;
}

interface PageForLinking extends ContextMenuItem {
  /** The id of the page. */
  action: string;
  pageNumber: number;
}

export interface PagesForLinking {
  relativePages: RelativeLinkType[];
  absolutePages: PageForLinking[];
}

/** Where a link to a page leads now: nowhere once the page is deleted. */
export interface LinkedPage {
  pageId: string | null;
  title: string;
}

interface VoicePlayerProps {
  src: string;
  playerRef?: Ref<{ play(): void }>;
  onPlay?: () => void;
  onPause?: () => void;
  onExit?: () => void;
  onHoverEnd?: () => void;
  onOutsideClick?: () => void;
  style?: CSSProperties;
  logData?: Record<string, unknown>;
}

interface ObjectVoiceRecorderPopoverProps {
  originalAudio?: string;
  onSave: (voice: ObjectVoice) => void;
  onExit: () => void;
  onPressUpload: (event: PressEvent) => void;
  onStoppedRecording: (isCancelled?: unknown) => void;
  onSpeaking?: (voice?: Blob) => void;
  startVoiceRecorderOnMount?: boolean;
  /** Places its box in the window. */
  style?: CSSProperties;
}

/** What the menus, buttons and dialogs of the page's objects need of the editor. */
export interface OverlayInputs {
  /** What the editor was opened for. */
  flowType?: string;
  screenRecordingState?: ScreenRecordingState;

  onLabelStylePresetChange?(preset: StylePreset): void;
  /** For response frames too. */
  onShapeStylePresetChange?(preset: StylePreset): void;
  duplicateObject?(object: FabricObject, canvas: Canvas): void;
  onEditQuestion?(object: FabricObject): void;
  /** The page can't take another video. */
  hasReachedVideoMax?: boolean;

  getPagesForLinking?(): PagesForLinking;
  getPageDetails?(type: LinkType, destination: string): LinkedPage;
  getLinkRefIdFromPageId?(pageId: string): string | undefined;
  onGoToPage?(pageId: string): void;
  fetchLinkDetails?(address: string): Promise<LinkDetails>;
  /** Instead of a new window. */
  followExternalLink?(address: string): void;
  /** Shows where the object's new link leads, for a moment. */
  flashLinkDetails?(object: FabricObject): void;
  flashingLinkFabricObject?: FabricObject | null;

  /** Gets what there is of a voice that is still spoken, and nothing once that has ended. */
  onSpeaking?(voice?: Blob): void;
  /** Keeps the voice and resolves to its address. */
  uploadAudio?(voice: ObjectVoice): Promise<string>;
  /** Lets people choose a file with a voice. */
  onPressUploadAudio?(event: PressEvent, save: (voice: ObjectVoice) => void): void;
  showAudioLimitPill?(): void;
  showAudioDisabledPill?(): void;
  /** The caption button isn't where an object's buttons could be. */
  showCaptionButtonInMoreMenu?: boolean;

  // Media's parts for the voices of objects. The editor brings them along: a canvas that only shows pages needs none.
  VoicePlayer?: ComponentType<VoicePlayerProps>;
  ObjectVoiceRecorderPopover?: ComponentType<ObjectVoiceRecorderPopoverProps>;
}
