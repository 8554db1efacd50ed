import type { ItemRecord } from "../../../src/core/records/item";
import { fileNameIn } from "../../files/stored_files";

/** Where a post leads, each with its title above the address: on paper and in files nobody can press it. */
export function linksOn({ pages, attachment }: ItemRecord): string[] {
  const hotspots = pages?.objects.flatMap((page) => page.composite_image_map.compositeImageMap ?? []) ?? [];
  const links = hotspots.flatMap(({ actions }) =>
    actions.flatMap(({ action, payload }) =>
      action === "link" && payload.type === "external"
        ? { title: payload.externalLinkDetails?.title, address: payload.destination }
        : [],
    ),
  );
  const { url, description } = attachment ?? {};
  if (url && !fileNameIn(url)) links.push({ title: description, address: url });
  return links.map(({ title, address }) => [title, address].filter(Boolean).join("\n"));
}
