/*
 * Builds a PDF of one activity and answers with the link to it. The steps write in reading order:
 * the title, the text, then the pictures of its pages, and only the finished bytes are handed to
 * offerFile.
 */
import { Readable } from "node:stream";
import { PdfWriter } from "../files/pdf_writer";
import { pathOf } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { offerFile } from "../files/unused_files";
import type { Session } from "../rights";
import { permittedActivity } from "./activities";

/** An activity on paper: what is to be done, and the page to do it on. */
export async function printActivity(request: ApiRequest<Session>): Promise<{ url: string }> {
  const { service, db } = request;
  const { activity } = permittedActivity(request, "can_print");
  const writer = new PdfWriter(activity.name);
  writer.text(activity.name, { size: 18, weight: 700 });
  if (activity.text) {
    writer.space(8);
    writer.text(activity.text, { size: 13 });
  }
  // The template item wins over the example item. With neither, the comparison is with NULL and
  // finds no row, so the paper has no pictures.
  const pictures = db.all<{ image: string }>(
    `SELECT image FROM item_page WHERE item_id = coalesce(@template, @example) AND image IS NOT NULL ORDER BY position`,
    { template: activity.template_item_id, example: activity.example_item_id },
  );
  for (const { image } of pictures) {
    writer.space(12);
    writer.picture(pathOf(service, image));
  }
  return { url: await offerFile(request, "pdf", Readable.from([await writer.finish()])) };
}
