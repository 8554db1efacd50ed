import type { ServiceError } from "./errors";

/** The whole body. Stops at the limit, whatever length the request announced. */
export async function readBody(
  { body }: Request,
  most: number,
  tooLarge: () => ServiceError,
): Promise<Buffer<ArrayBuffer>> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of (body ?? []) as AsyncIterable<Uint8Array>) {
    length += chunk.length;
    if (length > most) throw tooLarge();
    chunks.push(chunk);
  }
  return Buffer.concat(chunks, length);
}
