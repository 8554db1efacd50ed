import { convertFileToAssetData, type AssetData } from "../../core/assets/asset_data";
import { AssetType, getAssetTypeFromMimeType } from "../../core/assets/file_types";
import { getHubkitAssetFileData } from "../../core/host/hubkit_asset";
import { NativeBridge, NativeNamespace, type NativeMessage } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import { alertFileFailed } from "./file_failure_alert";

/** Where the phone app starts to look. */
export type ChooserType = "library" | "browse";

/**
 * Opens the chooser of the phone app, else that of the browser. An empty list when somebody closes it without a choice.
 * The types are only offered: test those of the files. Rejects with a `NativeError` when the phone app fails; a single
 * file that can't be read is left out, and told.
 */
export async function chooseFiles(
  mimeTypes: readonly string[],
  allowMultiple: boolean,
  type: ChooserType,
  /** The phone app takes a while to hand files over. */
  onProcessing?: (isProcessing: boolean) => void,
): Promise<AssetData[]> {
  const message = createChooserMessage(mimeTypes, allowMultiple, type);
  if (!NativeBridge.canSendMessage(message)) {
    const files = await chooseBrowserFiles(mimeTypes, allowMultiple);
    return files.map((file) => convertFileToAssetData(file));
  }
  onProcessing?.(true);
  try {
    return await chooseHostFiles(message);
  } finally {
    // Whoever then tells of a failure must be reached.
    onProcessing?.(false);
  }
}

async function chooseHostFiles(message: NativeMessage): Promise<AssetData[]> {
  const { assets = [] } = await NativeBridge.sendMessage<{ assets?: AssetData[] }>(message);
  const readings = await Promise.allSettled(
    assets.map((asset) => {
      const assetType = getAssetTypeFromMimeType(asset.mimeType);
      return getHubkitAssetFileData(asset, assetType, assetType === AssetType.PDF);
    }),
  );
  const failure = readings.find((reading) => reading.status === "rejected");
  if (failure) {
    loggingService.error("A file from the phone app could not be read", { error: failure.reason });
    void alertFileFailed();
  }
  return readings.flatMap((reading) => (reading.status === "fulfilled" ? reading.value : []));
}

/** Answered with the `assets` that were chosen. */
export function createChooserMessage(
  mimeTypes: readonly string[],
  allowMultiple: boolean,
  type: ChooserType,
): NativeMessage {
  const parameters = { mimeTypes: [...mimeTypes], type, allowMultiple };
  return { namespace: NativeNamespace.File, action: "openChooser", parameters };
}

export function chooseBrowserFiles(mimeTypes: readonly string[], allowMultiple: boolean): Promise<File[]> {
  const input = document.createElement("input");
  input.type = "file";
  input.multiple = allowMultiple;
  input.accept = mimeTypes.join(", ");
  return new Promise((resolve) => {
    input.addEventListener("change", () => resolve([...input.files!]));
    input.addEventListener("cancel", () => resolve([]));
    input.click();
  });
}
