import { strToU8, zipSync } from "fflate";
import { isDataUrl } from "../../core/assets/file_types";
import { withCors } from "../../core/assets/with_cors";
import type { ItemUploadManifest, LegacyUploadManifest } from "../../core/records/item_upload";

/** What the manifests of all posts say. */
export type UploadFields = Omit<LegacyUploadManifest, "files" | "metadata">;

/** A post on its way to the service: "item.json", and the other entries of the zip by their names. */
export interface PostPackage {
  manifest: ItemUploadManifest;
  /** The address of a file, often a data URL, or its bytes. */
  entries: Record<string, string | Uint8Array>;
}

/** Nothing is compressed: pictures and sounds are already, and a cheap tablet has better things to do. */
export async function packZip({ manifest, entries }: PostPackage): Promise<Blob> {
  const files = await Promise.all(
    Object.entries(entries).map(async ([name, content]) => [name, await bytesOf(content)] as const),
  );
  const contents = { ...Object.fromEntries(files), "item.json": strToU8(JSON.stringify(manifest)) };
  return new Blob([zipSync(contents, { level: 0 })], { type: "application/zip" });
}

async function bytesOf(content: string | Uint8Array): Promise<Uint8Array> {
  if (typeof content !== "string") return content;
  if (isDataUrl(content)) return decode(content.slice(content.indexOf(",") + 1));
  const reply = await fetch(withCors(content));
  if (!reply.ok) throw new Error(`A file of the post could not be read: ${reply.status}`);
  return new Uint8Array(await reply.arrayBuffer());
}

function decode(base64: string): Uint8Array {
  const text = atob(base64);
  const bytes = new Uint8Array(text.length);
  for (let index = 0; index < text.length; index++) bytes[index] = text.charCodeAt(index);
  return bytes;
}
