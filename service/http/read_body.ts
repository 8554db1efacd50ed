import { Readable } from "node:stream";
import { ServiceError } from "./errors";

/**
 * Bytes that are read of what is refused already. Browsers hear an answer only when all is sent: a file that is cut off looks
 * like a lost connection to them.
 */
export const HEARD_OUT = 250_000_000;

/** Milliseconds. Nobody knows what becomes of something on a line on which nothing moves; the page has given it up by then. */
const SILENCE = 40_000;

/** The whole body. Nothing beyond the limit is kept, whatever length the request announced. */
export async function readBody(
  { body }: Request,
  most: number,
  tooLarge: () => ServiceError,
): Promise<Buffer<ArrayBuffer>> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const part of body ? partsOf(body) : []) {
    length += part.length;
    if (length > HEARD_OUT) break;
    if (length > most) chunks.length = 0;
    else chunks.push(part);
  }
  if (length > most) throw tooLarge();
  return Buffer.concat(chunks, length);
}

/** The body as it comes, for what is too large for the memory. */
export function streamBody({ body }: Request): Readable {
  return Readable.from(body ? partsOf(body) : []);
}

async function* partsOf(body: ReadableStream<Uint8Array>): AsyncGenerator<Uint8Array> {
  const reader = body.getReader();
  let silence: NodeJS.Timeout | undefined;
  try {
    for (;;) {
      const hangs = new Promise<never>((_, fail) => {
        const failure = new ServiceError(408, "The connection was lost.", "Please try again.");
        silence = setTimeout(() => fail(failure), SILENCE);
      });
      const { value } = await Promise.race([reader.read(), hangs]);
      clearTimeout(silence);
      if (!value) return;
      yield value;
    }
  } finally {
    clearTimeout(silence);
    void reader.cancel().catch(() => {});
    // Who looks for a file in a plain form finds none.
    reader.releaseLock();
  }
}
