/*
 * Carries one request from sending to the fully read reply, and ends it when the line is silent
 * too long or the caller gives up. `transfer` opens a `Line`, whose signal joins both reasons, and
 * hands it to `fetch` or to an XMLHttpRequest. Both report each movement back through `hear`,
 * which restarts the clock. Statuses such as 500 come back as ordinary replies with `ok` false.
 */
import { isFromElsewhere, noteLostReply } from "../network/lost_line";

/** A line on which nothing has moved for so long hangs. However slow it is, a large file goes through. */
export const SILENCE_MS = 40_000;

interface Received {
  ok: boolean;
  status: number;
  statusText: string;
  type: string | null;
  text: string;
}

export interface TransferProgress {
  loaded: number;
  total: number;
}

/** Sends something and reads the whole reply. Rejects when the line breaks, hangs or leads elsewhere, or once nobody waits. */
export async function transfer(
  address: string,
  init: RequestInit,
  onProgress?: (progress: TransferProgress) => void,
): Promise<Received> {
  const line = new Line(init.signal);
  // `fetch` doesn't tell whether a file still goes up.
  const isText = !init.body || typeof init.body === "string";
  try {
    const reply = await (isText ? sendText(address, init, line) : sendFile(address, init, line, onProgress));
    if (isFromElsewhere(reply.status, reply.type)) throw new TypeError("Not the service has answered");
    return reply;
  } catch (failure) {
    // A caller who gave up says nothing about the state of the line.
    if (!init.signal?.aborted) noteLostReply();
    throw failure;
  } finally {
    // Otherwise the timer would run on, and a signal that outlives the request would hold on to
    // the listener.
    line.close();
  }
}

/** Another try on the same line would only take as long. */
export class SilenceError extends Error {}

class Line {
  readonly #ending = new AbortController();
  #silence?: ReturnType<typeof setTimeout>;

  constructor(private readonly wanted?: AbortSignal | null) {
    wanted?.addEventListener("abort", this.#end);
    // A signal that is already aborted fires no event any more, so it has to be asked. No timer
    // starts then.
    if (wanted?.aborted) this.#end();
    else this.hear();
  }

  get signal(): AbortSignal {
    return this.#ending.signal;
  }

  /** Something has moved. */
  hear = (): void => {
    clearTimeout(this.#silence);
    this.#silence = setTimeout(() => this.#ending.abort(new SilenceError()), SILENCE_MS);
  };

  close(): void {
    clearTimeout(this.#silence);
    this.wanted?.removeEventListener("abort", this.#end);
  }

  /**
   * One fixed function, so that `close` removes the very listener that the constructor added.
   */
  #end = (): void => this.#ending.abort(this.wanted?.reason);
}

async function sendText(address: string, init: RequestInit, { signal, hear }: Line): Promise<Received> {
  const reply = await fetch(address, { ...init, signal });
  const { ok, status, statusText, headers, body } = reply;
  const decoder = new TextDecoder();
  let text = "";
  const reader = body?.getReader();
  for (let part = await reader?.read(); part && !part.done; part = await reader!.read()) {
    hear();
    // A character may be split between two parts: of the two bytes of "é" the first can end one
    // part and the second begin the next. With `stream` the decoder holds the first back; the last
    // `decode()` flushes what is left.
    text += decoder.decode(part.value, { stream: true });
  }
  return { ok, status, statusText, type: headers.get("content-type"), text: text + decoder.decode() };
}

function sendFile(
  address: string,
  { method = "POST", headers, body }: RequestInit,
  { signal, hear }: Line,
  onProgress?: (progress: TransferProgress) => void,
): Promise<Received> {
  return new Promise((done, fail) => {
    const request = new XMLHttpRequest();
    request.open(method, address);
    new Headers(headers).forEach((value, name) => request.setRequestHeader(name, value));
    request.upload.addEventListener("progress", (progress) => {
      hear();
      onProgress?.(progress);
    });
    request.addEventListener("progress", hear);
    // Fires for every status, 404 and 500 included, so `ok` is worked out here as `fetch` does it.
    request.addEventListener("load", () => {
      const { status, statusText, responseText: text } = request;
      const type = request.getResponseHeader("content-type");
      done({ ok: status >= 200 && status <= 299, status, statusText, type, text });
    });
    request.addEventListener("error", () => fail(new TypeError("The upload failed")));
    // Aborting the request fires no "error" event, so without `fail` the promise would never
    // settle.
    signal.addEventListener("abort", () => {
      request.abort();
      fail(signal.reason);
    });
    if (signal.aborted) fail(signal.reason);
    else request.send(body as XMLHttpRequestBodyInit);
  });
}
