import type { UnfinishedPost } from "./unfinished_post";

/** The addresses of files that were kept with the pages ended with the page that had them: they get new ones. */
export function restoreFiles(record: UnfinishedPost): UnfinishedPost {
  if (record.type !== "canvas" || !record.data.files) return record;
  const { files, recording, ...data } = record.data;
  const addresses = new Map(Object.entries(files).map(([url, file]) => [url, URL.createObjectURL(file)]));
  if (!addresses.size) return record;
  const restored = JSON.parse(JSON.stringify(data), (_, value: unknown) =>
    typeof value === "string" ? (addresses.get(value) ?? value) : value,
  ) as typeof data;
  const renamed = Object.entries(files).map(([url, file]) => [addresses.get(url)!, file]);
  return { ...record, data: { ...restored, recording, files: Object.fromEntries(renamed) } };
}
