/*
 * Steers a recording by sending one named action for each step over the native bridge, and keeps
 * no state of its own. When the bridge can't take a message, the step resolves to undefined
 * instead of rejecting.
 */
import type { AssetData } from "../../core/assets/asset_data";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import type { VoiceRecorder, VoiceRecording } from "./voice_recorder";

/** Lets the phone app record. */
export class NativeVoiceRecorder implements VoiceRecorder {
  isSupported = async () => true;
  prepare = () => send("requestAudioRecordingPermission");
  start = () => send("startAudioRecording");
  pause = () => send("pauseAudioRecording");
  resume = () => send("resumeAudioRecording");
  cancel = () => send("cancelAudioRecording");

  async stop(): Promise<VoiceRecording | undefined> {
    const asset = await send<AssetData>("stopAudioRecording");
    // An empty reply and an asset without a URL both count as no recording, which RecordingSession
    // treats as a failed stop.
    if (!asset?.assetUrl) return undefined;
    const prepared = await getHubkitAssetFileData(asset, AssetType.Audio);
    return { ...prepared, audioUrl: prepared.assetUrl };
  }
}

async function send<Reply = void>(action: string): Promise<Reply | undefined> {
  // The same message is first checked and then sent.
  const message = { namespace: NativeNamespace.Audio, action };
  return NativeBridge.canSendMessage(message) ? NativeBridge.sendMessage<Reply>(message) : undefined;
}
