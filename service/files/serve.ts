import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import { extname } from "node:path";
import { Readable } from "node:stream";
import type { ReadableStream } from "node:stream/web";
import type { Context } from "hono";
import { NotFound } from "../http/errors";
import type { Service } from "../service";
import { isScalable, shownType } from "./file_types";
import { savedAs } from "./saved_as";
import { scaledPicture, type Box } from "./scaled_pictures";
import { fileNameIn, isFileName, pathOf } from "./stored_files";

const LARGEST_SIDE = 4096;

/** Other origins may read the files, or no picture could be drawn into a canvas and saved from there. */
export const FILE_HEADERS = {
  "access-control-allow-origin": "*",
  "cross-origin-resource-policy": "cross-origin",
  "x-content-type-options": "nosniff",
};

const KEPT_BY_BROWSERS = { "cache-control": "public, max-age=31536000, immutable" };
const ASKED_FOR_AGAIN = { "cache-control": "no-cache" };

/** A stored file, in parts when a player asks for them, and scaled when a picture is asked for by size. */
export async function serveFile(service: Service, context: Context): Promise<Response> {
  const name = context.req.param("name") ?? "";
  if (!isFileName(name)) throw new NotFound();
  const path = pathOf(service, name);
  const { size, mtimeMs } = await stat(path).catch(() => {
    throw new NotFound();
  });
  const type = shownType(name);
  const isSaved = !type || context.req.query("save_as") !== undefined;
  const headers: Record<string, string> = {
    ...FILE_HEADERS,
    ...(context.req.query("cached") === "no" ? ASKED_FOR_AGAIN : KEPT_BY_BROWSERS),
    "content-type": type ?? "application/octet-stream",
    // Opened by itself, a drawing could run scripts.
    ...(type === "image/svg+xml" && { "content-security-policy": "sandbox" }),
    ...(isSaved && { "content-disposition": savedAs(savedName(context, name)) }),
  };
  const box = boxOf(context);
  const scaled = box && isScalable(name) && (await scaledPicture(path, mtimeMs, box));
  if (scaled) return new Response(new Uint8Array(scaled), { headers });

  headers["accept-ranges"] = "bytes";
  const range = rangeOf(context.req.header("range"), size);
  if (range === "unsatisfiable") {
    return new Response(null, { status: 416, headers: { ...headers, "content-range": `bytes */${size}` } });
  }
  const { start, end } = range ?? { start: 0, end: size - 1 };
  headers["content-length"] = String(end - start + 1);
  if (range) headers["content-range"] = `bytes ${start}-${end}/${size}`;
  const bytes =
    context.req.method === "HEAD" || !size ? null : Readable.toWeb(createReadStream(path, { start, end }));
  return new Response(bytes as ReadableStream as BodyInit | null, { status: range ? 206 : 200, headers });
}

/** What people download may have a name that says what it is. The kind of file stays. */
function savedName(context: Context, name: string): string {
  const title = context.req.query("save_as");
  return title ? title + extname(name) : name;
}

/** The same for callers that hold a picture's key or whole address. Only our own files: no other address is fetched. */
export function serveScaled(service: Service, context: Context): Promise<Response> {
  const name = fileNameIn(context.req.query("url") ?? "");
  if (!name) throw new NotFound();
  const box = new URL(context.req.url).searchParams;
  box.delete("url");
  return Promise.resolve(context.redirect(`${service.filesOrigin}/files/${name}?${box}`, 301));
}

function boxOf(context: Context): Box | undefined {
  const side = (name: string) => {
    const pixels = Math.round(Number(context.req.query(name)));
    return pixels > 0 ? Math.min(pixels, LARGEST_SIDE) : undefined;
  };
  const [width, height] = [side("w"), side("h")];
  return width || height ? { width, height, isClipped: context.req.query("mode") === "clip" } : undefined;
}

/** One range, as players ask for it. Several at once are answered with the whole file. */
function rangeOf(
  header: string | undefined,
  size: number,
): { start: number; end: number } | "unsatisfiable" | null {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? "") ?? [];
  if (!from && !to) return null;
  const start = from ? Number(from) : Math.max(0, size - Number(to));
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1;
  return start <= end ? { start, end } : "unsatisfiable";
}
