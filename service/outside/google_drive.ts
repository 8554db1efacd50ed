/*
 * Plays Google Drive with a handful of demo files that are read into memory when the module loads.
 * The picker shows the files whose types were asked for, and its form posts the choice back to the
 * same address, where answerPage hands on either the picked files or a cancel. The content can
 * then be fetched with a token under files, or opened through the link that came with the choice.
 */
import { readFileSync } from "node:fs";
import type { Context, Hono } from "hono";
import { html } from "hono/html";
import { LOCAL_OUTSIDE_SERVICES } from "../../src/core/records/outside_services";
import type { Service } from "../service";
import { answerPage, outsidePage } from "./pages";

const { driveUrl, drivePickerKey } = LOCAL_OUTSIDE_SERVICES.google;
/**
 * Resolved from this module's own place, so it doesn't matter in which folder the service is
 * started.
 */
const DEMO_FILES = new URL("../journal/demo/files/", import.meta.url);

/**
 * One entry serves the picker, the download and the link. The id is what ties them together, as it
 * stands in the form's checkboxes and in both addresses.
 */
interface DriveFile {
  id: string;
  name: string;
  mimeType: string;
  /** Its content; without one the school's rules forbid Kivora to read it. */
  content?: Buffer;
}

/**
 * A demo file that is missing makes the import itself fail. "plan" has the type of a Google
 * document but the bytes of a PDF, and "locked" names no file, so its content stays undefined.
 */
const FILES: DriveFile[] = [
  ["bean", "Bean in a jar.jpg", "image/jpeg", "beanInJar.jpg"],
  ["snails", "Snails.jpg", "image/jpeg", "snails.jpg"],
  ["moon", "Full moon.jpg", "image/jpeg", "fullMoon.jpg"],
  ["kite", "Kite.webm", "video/webm", "kite.webm"],
  ["tune", "Xylophone.mp3", "audio/mpeg", "xylophone.mp3"],
  ["diary", "Bean diary.pdf", "application/pdf", "bean_diary.pdf"],
  ["plan", "Garden plan", "application/vnd.google-apps.document", "bean_diary.pdf"],
  ["locked", "Locked by the school.pdf", "application/pdf"],
].map(([id, name, mimeType, file]) => ({
  id: id!,
  name: name!,
  mimeType: mimeType!,
  content: file ? readFileSync(new URL(file, DEMO_FILES)) : undefined,
}));

const findFile = (context: Context) => FILES.find(({ id }) => id === context.req.param("id"));

/** A Drive with a few files, and the page in which one picks them. */
export function addGoogleDrive(app: Hono, service: Service): void {
  // Added before the route with a bare :id at the end, which would fit "picker" as well.
  app.get(`${driveUrl}/picker`, (context) => {
    const { types = "", key } = context.req.query();
    if (key !== drivePickerKey) return context.text("The API developer key is invalid.", 403);
    // types is a list with commas, and a file is offered only if its type is in there exactly. A
    // file without content is offered, too, and shows 0 KB.
    const files = FILES.filter(({ mimeType }) => types.split(",").includes(mimeType));
    return context.html(
      outsidePage(
        "Google Drive",
        "This is not Google: your own Kivora plays it, so that you can try the picker.",
        html`<form method="post">
          ${files.map(
            ({ id, name, mimeType, content }) =>
              html`<label class="paper"
                ><input type="checkbox" name="file" value="${id}" /> ${name}<br />
                <small>${mimeType}, ${Math.ceil((content?.length ?? 0) / 1000)} KB</small></label
              >`,
          )}
          <button>Select</button>
          <button name="cancel" value="1">Cancel</button>
        </form>`,
      ),
    );
  });
  app.post(`${driveUrl}/picker`, async (context) => {
    // With all, several ticked boxes come as an array, a single one as a string and none as
    // undefined. Putting the value in a list and flattening it makes one case of the three: "bean"
    // becomes ["bean"].
    const { file, cancel } = await context.req.parseBody({ all: true });
    const docs = FILES.filter(({ id }) => [file].flat().includes(id)).map(
      ({ id, name, mimeType, content }) => ({
        id,
        name,
        mimeType,
        sizeBytes: content?.length,
        url: `${service.pageOrigin}${driveUrl}/${id}`,
      }),
    );
    // Cancel wins over boxes that are ticked, and Select with nothing ticked counts as a cancel,
    // so "picked" comes with at least one file.
    return context.html(
      answerPage(
        service.pageOrigin,
        cancel || !docs.length ? { action: "cancel" } : { action: "picked", docs },
      ),
    );
  });

  app.get(`${driveUrl}/files/:id`, (context) => {
    if (!context.req.header("authorization")?.startsWith("Bearer "))
      return context.json({ error: { message: "Login Required." } }, 401);
    const content = findFile(context)?.content;
    // A file that is there has a Buffer, which is truthy even if it were empty, so the refusal is
    // for entries without content and for unknown ids.
    return content
      ? context.body(new Uint8Array(content))
      : context.json({ error: { message: "The domain administrators have disabled Drive apps." } }, 403);
  });
  // The link to a file in a post leads here.
  app.get(`${driveUrl}/:id`, (context) => {
    const file = findFile(context);
    if (!file?.content) return context.text("Not found", 404);
    // The browser is told what the bytes are, not what Drive calls the file: "plan" is sent as a
    // PDF.
    const type = file.mimeType.includes("google-apps") ? "application/pdf" : file.mimeType;
    return context.body(new Uint8Array(file.content), 200, { "content-type": type });
  });
}
