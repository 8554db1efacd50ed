import type { AssetData } from "../../core/assets/asset_data";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { NativeVoiceRecorder } from "./native_voice_recorder";
import type { RecordingDevice } from "./recording_device";
import { WebVoiceRecorder } from "./web_voice_recorder";

/** A voice as it was recorded. */
export interface VoiceRecording extends AssetData {
  /** The same as `assetUrl`. */
  audioUrl: string;
  /** Only of a recording that still has to become an MP3. Its `mimeType` says "audio/mp3" already, its `file` doesn't. */
  sampleRate?: number;
}

export type VoiceRecorder = RecordingDevice<VoiceRecording>;

/** The phone app records better than its web view, and goes on when the screen is locked. */
export function createVoiceRecorder(): VoiceRecorder {
  const canHostRecord = NativeBridge.canSendMessage({
    namespace: NativeNamespace.Audio,
    action: "requestAudioRecordingPermission",
  });
  return canHostRecord ? new NativeVoiceRecorder() : new WebVoiceRecorder();
}
