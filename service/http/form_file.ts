import type { Context } from "hono";
import { nextTurn } from "../pauses";
import { ServiceError } from "./errors";
import { readBody } from "./read_body";

/** The parts of a multipart form, up to so many bytes in all; its fields travel in the query. */
export async function readForm({ req }: Context, most: number): Promise<FormData> {
  const bytes = await readBody(
    req.raw,
    most,
    () => new ServiceError(413, "This file is too large.", "Please choose a smaller one."),
  );
  await nextTurn();
  const body = new Response(bytes, { headers: { "content-type": req.header("content-type") ?? "" } });
  // A form without any part is no form to the reader.
  const form = await body.formData().catch(() => new FormData());
  // Others are answered between the reading of a large file and what is done with it.
  await nextTurn();
  return form;
}

export async function fileIn(form: FormData, name: string): Promise<Uint8Array | undefined> {
  const file = form.get(name);
  if (!(file instanceof Blob) || !file.size) return undefined;
  const bytes = new Uint8Array(await file.arrayBuffer());
  await nextTurn();
  return bytes;
}
