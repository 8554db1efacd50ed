import type { ItemRecord } from "../../../src/core/records/item";
import type { Days } from "../../days";
import { fileNameIn, pathOf } from "../../files/stored_files";
import type { Service } from "../../service";
import { countLines } from "../../files/line_count";
import type { TextStyle } from "../../files/pdf_pages";
import { PdfWriter } from "../../files/pdf_writer";
import { drawablePages } from "../attached_pdf";
import { linksOn } from "./links_on";
import { namesOn, teachersFoldersOn } from "./names_on";

const TITLE: TextStyle = { size: 16, weight: 700 };
const SMALL: TextStyle = { size: 10, color: [0.35, 0.4, 0.47] };
const BODY: TextStyle = { size: 12 };

/**
 * Posts on paper, each on a page of its own: whose it is, all its pictures and words, and what was said to it. Then
 * come the pages of a PDF that the pictures don't show.
 */
export async function printPosts(
  service: Service,
  items: Iterable<ItemRecord> | AsyncIterable<ItemRecord>,
  { title, days }: { title: string; days: Days },
): Promise<Uint8Array> {
  const writer = new PdfWriter(title);
  let isFirst = true;
  for await (const item of items) {
    if (!isFirst) writer.newPage();
    isFirst = false;
    printPost(service, writer, item, days);
  }
  return writer.finish();
}

function printPost(service: Service, writer: PdfWriter, item: ItemRecord, days: Days): void {
  const { tags, class_name, text, comments } = item;
  writer.text([namesOn(item) || "Class Journal", ...teachersFoldersOn(item)].join("  ·  "), TITLE);
  const facts = [
    days.wordsFor(item.create_date),
    class_name,
    ...tags.objects.map(({ tag_name }) => tag_name),
  ];
  writer.text(facts.filter(Boolean).join("  ·  "), SMALL);

  for (const { picture, caption } of sheetsOf(item)) {
    writer.space(12);
    const name = fileNameIn(picture ?? "");
    if (name) writer.picture(pathOf(service, name));
    if (caption) {
      writer.space(8);
      writer.text(caption, BODY);
    }
  }
  if (text && !isReadAbove(item)) {
    writer.space(8);
    writer.text(text, BODY);
  }
  for (const link of linksOn(item)) {
    writer.space(8);
    writer.text(link, BODY);
  }
  const said = comments.objects.filter((comment) => comment.text && comment.is_approved);
  if (said.length) writer.space(12);
  for (const comment of said) writer.text(`${comment.author.display_name}: ${comment.text}`, SMALL);
  printPdf(service, writer, item);
}

/** An older post shows no page of its PDF but a picture of the first; others show as many as the editor takes in. */
function printPdf(
  service: Service,
  writer: PdfWriter,
  { pages, attachment, main_image_url }: ItemRecord,
): void {
  const pdf = fileNameIn(attachment?.url ?? "");
  const shown = pages ? drawablePages(service) : 0;
  if (!pdf || (shown && (attachment?.num_pages ?? 0) <= shown)) return;
  const picture = shown ? undefined : fileNameIn(main_image_url ?? "");
  writer.append(pathOf(service, pdf), shown, picture && pathOf(service, picture));
}

function sheetsOf(item: ItemRecord): { picture?: string; caption?: string }[] {
  if (item.primary_item_type === "pdf") return [];
  if (item.primary_item_type === "collection") {
    return (item.pages?.objects ?? []).map((page) => ({
      picture: page.composite_image_url,
      caption: page.caption,
    }));
  }
  if (item.album_image_info_list)
    return item.album_image_info_list.map(({ image_url }) => ({ picture: image_url }));
  return [{ picture: item.main_image_url }];
}

/**
 * Pages have their own words. A note is read in its picture, in the letters of the device that wrote it. The page draws 24
 * lines at most (`note_picture`), so what may have been cut off stands below it, too.
 */
function isReadAbove({ primary_item_type: type, main_image_url, text = "" }: ItemRecord): boolean {
  if (type !== "text") return type === "collection";
  return Boolean(main_image_url) && countLines(text, 50) <= 24;
}
