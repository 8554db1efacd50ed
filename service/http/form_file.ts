import { setImmediate } from "node:timers/promises";
import type { Context } from "hono";
import { ServiceError } from "./errors";

/** The parts of a multipart form, up to so many bytes in all; its fields travel in the query. */
export async function readForm({ req }: Context, most: number): Promise<FormData> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of (req.raw.body ?? []) as AsyncIterable<Uint8Array>) {
    length += chunk.length;
    if (length > most) throw new ServiceError(413, "This file is too large.", "Please choose a smaller one.");
    chunks.push(chunk);
  }
  const headers = { "content-type": req.header("content-type") ?? "" };
  const body = new Response(Buffer.concat(chunks, length), { headers });
  // A form without any part is no form to the reader.
  const form = await body.formData().catch(() => new FormData());
  // Others are answered between the reading of a large file and what is done with it.
  await setImmediate();
  return form;
}

export async function fileIn(form: FormData, name: string): Promise<Uint8Array | undefined> {
  const file = form.get(name);
  return file instanceof Blob && file.size ? new Uint8Array(await file.arrayBuffer()) : undefined;
}
