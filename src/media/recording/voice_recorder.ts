import type { AssetData } from "../../core/assets/asset_data";
import type { RecordingDevice } from "./recording_device";

/** A voice as it was recorded. */
export interface VoiceRecording extends AssetData {
  /** The same as `assetUrl`. */
  audioUrl: string;
  /** Only of a recording that still has to become an MP3. Its `mimeType` says "audio/mp3" already, its `file` doesn't. */
  sampleRate?: number;
}

export type VoiceRecorder = RecordingDevice<VoiceRecording>;
