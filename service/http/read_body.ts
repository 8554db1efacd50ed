import type { ServiceError } from "./errors";

/**
 * Bytes that are read of what is refused already. Browsers hear an answer only when all is sent: a file that is cut off looks
 * like a lost connection to them.
 */
export const HEARD_OUT = 250_000_000;

/** The whole body. Nothing beyond the limit is kept, whatever length the request announced. */
export async function readBody(
  { body }: Request,
  most: number,
  tooLarge: () => ServiceError,
): Promise<Buffer<ArrayBuffer>> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of (body ?? []) as AsyncIterable<Uint8Array>) {
    length += chunk.length;
    if (length > HEARD_OUT) break;
    if (length > most) chunks.length = 0;
    else chunks.push(chunk);
  }
  if (length > most) throw tooLarge();
  return Buffer.concat(chunks, length);
}
