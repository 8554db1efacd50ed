import { loggingService } from "../../core/logging/logging_service";
import { readSampleRate } from "../recording/wav_file";
import { transcodeToMp3 } from "./transcode_to_mp3";

/** A voice that was cut off while it was recorded becomes an MP3, like all others. Any other file stays as it is. */
export async function finishRecording(file: Blob): Promise<Blob> {
  try {
    const sampleRate = await readSampleRate(file);
    return sampleRate ? await transcodeToMp3(file, sampleRate) : file;
  } catch (error) {
    loggingService.error("A recording could not be turned into MP3", { error });
    // It can be played all the same.
    return file;
  }
}
