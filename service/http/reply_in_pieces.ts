import { Readable } from "node:stream";
import type { ReadableStream } from "node:stream/web";
import type { Context } from "hono";
import { nextTurn } from "../pauses";

/** Entries of a list, and characters, that are written at once. */
const AT_ONCE = { entries: 50, characters: 100_000 };

/** A reply of many megabytes: each piece of its JSON is made when the one before has gone, and others are answered meanwhile. */
export function replyInPieces(context: Context, pieces: Iterable<string>): globalThis.Response {
  const bytes = async function* () {
    for (const piece of pieces) {
      yield Buffer.from(piece);
      await nextTurn();
    }
  };
  const reply = Readable.toWeb(Readable.from(bytes())) as ReadableStream as globalThis.ReadableStream;
  return context.body(reply, 200, { "content-type": "application/json" });
}

/** Any reply: in pieces when it is a long one, which would take long to write and again to send. */
export function replyWith(context: Context, value: object): globalThis.Response {
  const texts = jsonOf(value);
  let start = "";
  for (let next = texts.next(); !next.done; next = texts.next()) {
    start += next.value;
    if (start.length > AT_ONCE.characters) return replyInPieces(context, joined(start, texts));
  }
  return context.body(start, 200, { "content-type": "application/json" });
}

function* joined(start: string, texts: Iterable<string>): Generator<string> {
  let piece = start;
  for (const text of texts) {
    if (piece.length > AT_ONCE.characters) {
      yield piece;
      piece = "";
    }
    piece += text;
  }
  yield piece;
}

function* jsonOf(value: unknown): Generator<string> {
  if (Array.isArray(value) && value.length > AT_ONCE.entries) {
    for (let start = 0; start < value.length; start += AT_ONCE.entries) {
      const some = JSON.stringify(value.slice(start, start + AT_ONCE.entries));
      yield (start ? "," : "[") + some.slice(1, -1);
    }
    yield "]";
  } else if (value && Object.getPrototypeOf(value) === Object.prototype) {
    let sign = "{";
    for (const [name, field] of Object.entries(value)) {
      if (field === undefined) continue;
      yield `${sign}${JSON.stringify(name)}:`;
      yield* jsonOf(field);
      sign = ",";
    }
    yield sign === "{" ? "{}" : "}";
  } else {
    yield JSON.stringify(value);
  }
}
