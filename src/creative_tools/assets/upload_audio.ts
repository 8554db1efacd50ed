import {
  AssetOrigin,
  createAssetFileName,
  getFileFromBlob,
  type AssetData,
} from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { AssetType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { loggingService } from "../../core/logging/logging_service";
import { transcodeToMp3 } from "../../media";

/** A voice as it was recorded or chosen. */
export interface Sound extends Partial<AssetData> {
  audioUrl?: string | null;
  /** Only of what the browser has recorded. */
  sampleRate?: number;
}

const MP3_TYPES = ["audio/mpeg", "audio/mp3"];

/** Sends the voice up while the work goes on, recordings as MP3. Answers the address by which the page knows it. */
export function uploadAudio(editor: { autosave: () => void }, sound: Sound): string {
  const { file, duration, sampleRate } = sound;
  const assetUrl = sound.audioUrl!;
  const mimeType = sound.mimeType ?? file?.type ?? "audio/mp3";
  const fileName = sound.fileName ?? createAssetFileName(AssetOrigin.AudioUpload, mimeType);
  const fileSize = sound.fileSize ?? file?.size ?? 0;
  void send({ assetUrl, mimeType, duration, fileSize, fileName, file }, sampleRate).then(editor.autosave);
  return assetUrl;
}

async function send(asset: AssetData, sampleRate: number | undefined): Promise<void> {
  const { file } = asset;
  if (!file || !sampleRate) {
    await assetUploader.upload(await getHubkitAssetFileData(asset, AssetType.Audio));
  } else if (MP3_TYPES.includes(file.type)) {
    await assetUploader.upload(asset);
  } else {
    await assetUploader.transcodeAndUpload(asset, async (recording) => {
      const name = asset.fileName.replace(/\.[^.]*$/, "");
      try {
        return getFileFromBlob(await transcodeToMp3(recording, sampleRate), `${name}.mp3`);
      } catch (error) {
        loggingService.error("A recording could not be turned into MP3", { error });
        // It can be played all the same, under the name of what it is.
        return getFileFromBlob(recording, `${name}.wav`);
      }
    });
  }
}
