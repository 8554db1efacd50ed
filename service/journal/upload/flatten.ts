import { readFile } from "node:fs/promises";
import { pathOf } from "../../files/stored_files";
import type { Service } from "../../service";

/** One picture of what older posts kept in layers: the background, given or stored, and what was drawn over it. */
export async function flatten(
  service: Service,
  background: Uint8Array | string | null | undefined,
  layers: Uint8Array[],
): Promise<Uint8Array> {
  const { default: sharp } = await import("sharp");
  const bytes = typeof background === "string" ? await readFile(pathOf(service, background)) : background;
  const [bottom, ...above] = bytes ? [bytes, ...layers] : layers;
  const { width, height } = await sharp(bottom).metadata();
  const fitted = await Promise.all(
    above.map((layer) => sharp(layer).resize(width, height, { fit: "fill" }).png().toBuffer()),
  );
  return sharp(bottom)
    .flatten({ background: "#ffffff" })
    .composite(fitted.map((input) => ({ input })))
    .png()
    .toBuffer();
}
