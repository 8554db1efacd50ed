export const WAV_HEADER_LENGTH = 44;
const RATE_AT = 24;

/** One channel of 16-bit samples. */
export function createWavFile(parts: Int16Array<ArrayBuffer>[], sampleRate: number): Blob {
  const byteLength = parts.reduce((total, part) => total + part.byteLength, 0);
  return new Blob([createHeader(byteLength, sampleRate), ...parts], { type: "audio/wav" });
}

/** Only of files made here: those of others may have more channels, or larger samples. */
export async function readSampleRate(file: Blob): Promise<number | undefined> {
  if (file.type !== "audio/wav" || file.size < WAV_HEADER_LENGTH) return undefined;
  const header = new DataView(await file.slice(0, WAV_HEADER_LENGTH).arrayBuffer());
  const sampleRate = header.getUint32(RATE_AT, true);
  const own = createHeader(file.size - WAV_HEADER_LENGTH, sampleRate);
  const isOwn = new Uint8Array(own.buffer).every((byte, index) => byte === header.getUint8(index));
  return isOwn ? sampleRate : undefined;
}

function createHeader(byteLength: number, sampleRate: number): DataView<ArrayBuffer> {
  const header = new DataView(new ArrayBuffer(WAV_HEADER_LENGTH));
  const writeText = (offset: number, text: string) =>
    new Uint8Array(header.buffer).set(new TextEncoder().encode(text), offset);
  writeText(0, "RIFF");
  header.setUint32(4, WAV_HEADER_LENGTH - 8 + byteLength, true);
  writeText(8, "WAVEfmt ");
  header.setUint32(16, 16, true); // length of the format's description
  header.setUint16(20, 1, true); // plain samples
  header.setUint16(22, 1, true); // channels
  header.setUint32(RATE_AT, sampleRate, true);
  header.setUint32(28, sampleRate * 2, true); // bytes a second
  header.setUint16(32, 2, true); // bytes of a sample
  header.setUint16(34, 16, true); // bits of a sample
  writeText(36, "data");
  header.setUint32(40, byteLength, true);
  return header;
}
