import { Readable } from "node:stream";
import type { ReadableStream } from "node:stream/web";
import type { Context } from "hono";

/** A reply of many megabytes: each piece of its JSON is made when the one before has gone, and others are answered meanwhile. */
export function replyInPieces(
  context: Context,
  pieces: Iterable<string> | AsyncIterable<string>,
): globalThis.Response {
  const reply = Readable.toWeb(Readable.from(pieces)) as ReadableStream as globalThis.ReadableStream;
  return context.body(reply, 200, { "content-type": "application/json" });
}
