import { preparePages } from "./prepare_pages";
import type { UnfinishedPost } from "./unfinished_post";

/**
 * The addresses of files that were kept with the pages ended with the page that had them: they get new ones. What wasn't stored
 * in time, or had no room on the device, is taken from the pages and listed.
 */
export function restoreFiles(record: UnfinishedPost): UnfinishedPost {
  if (record.type !== "canvas") return record;
  const { files = {}, recording, ...data } = record.data;
  const known = Object.fromEntries(Object.keys(files).map((url) => [url, { signedS3URL: url }]));
  const { pageData, unSavedObjects } = preparePages(data.pageData, known);
  const found = { ...data, pageData, unSavedObjects: [...data.unSavedObjects, ...unSavedObjects] };
  const addresses = new Map(Object.entries(files).map(([url, file]) => [url, URL.createObjectURL(file)]));
  const restored = JSON.parse(JSON.stringify(found), (_, value: unknown) =>
    typeof value === "string" ? (addresses.get(value) ?? value) : value,
  ) as typeof found;
  const renamed = Object.entries(files).map(([url, file]) => [addresses.get(url)!, file]);
  return { ...record, data: { ...restored, recording, files: Object.fromEntries(renamed) } };
}
