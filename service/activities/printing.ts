import { readFile } from "node:fs/promises";
import { Readable } from "node:stream";
import { pathOf } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { offerFile } from "../files/unused_files";
import type { Session } from "../rights";
import { permittedActivity } from "./activities";

/** An activity on paper: what is to be done, and the page to do it on. */
export async function printActivity(request: ApiRequest<Session>): Promise<{ url: string }> {
  const { service, db } = request;
  const { activity } = permittedActivity(request, "can_print");
  // Loaded with the first PDF: its fonts take longer than the rest of the service.
  const { PdfWriter } = await import("../files/pdf_writer");
  const writer = await PdfWriter.start(activity.name);
  await writer.text(activity.name, { size: 18, weight: 700 });
  if (activity.text) {
    writer.space(8);
    await writer.text(activity.text, { size: 13 });
  }
  const pictures = db.all<{ image: string }>(
    `SELECT image FROM item_page WHERE item_id = coalesce(@template, @example) AND image IS NOT NULL ORDER BY position`,
    { template: activity.template_item_id, example: activity.example_item_id },
  );
  for (const { image } of pictures) {
    writer.space(12);
    // What can't be shown on paper leaves its words.
    const bytes = await readFile(pathOf(service, image)).catch(() => undefined);
    if (bytes) await writer.picture(bytes).catch(() => {});
  }
  return { url: await offerFile(request, "pdf", Readable.from([await writer.finish()])) };
}
