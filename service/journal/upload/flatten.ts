import { withPicture } from "../../files/pictures";
import { pathOf } from "../../files/stored_files";
import type { Service } from "../../service";

/** Dots of a side. Editors make smaller ones; several layers of a larger picture would fill the memory. */
const LARGEST_SIDE = 3000;

/** One picture of what older posts kept in layers: the background, given or stored, and what was drawn over it. */
export async function flatten(
  service: Service,
  background: Uint8Array | string | null | undefined,
  layers: Uint8Array[],
): Promise<Uint8Array> {
  const ground = typeof background === "string" ? pathOf(service, background) : background;
  const [bottom, ...above] = ground ? [ground, ...layers] : layers;
  const { data, info } = await withPicture(bottom!, (picture) =>
    picture
      .flatten({ background: "#ffffff" })
      .resize(LARGEST_SIDE, LARGEST_SIDE, { fit: "inside", withoutEnlargement: true })
      .png()
      .toBuffer({ resolveWithObject: true }),
  );
  const fitted: { input: Buffer }[] = [];
  for (const layer of above) {
    const input = await withPicture(layer, (picture) =>
      picture.resize(info.width, info.height, { fit: "fill" }).png().toBuffer(),
    );
    fitted.push({ input });
  }
  return withPicture(data, (picture) => picture.composite(fitted).png().toBuffer());
}
