import { Readable } from "node:stream";
import { html } from "hono/html";
import type { Infographic } from "../../../src/core/records/domains";
import { fileNameIn, fileUrl, grantFile, holdFile, storeFile } from "../../files/stored_files";
import type { ApiRequest } from "../../http/api";
import { NotFound, overtaken } from "../../http/errors";
import type { Session } from "../../rights";
import type { Service } from "../../service";
import { usageOf, type Place } from "./usage";

const LONGEST_TITLE = 100;

interface InfographicRow {
  name: string;
  title: string;
}

/**
 * Draws what a school, or a district with its own mail addresses, does with Kivora:
 *
 *     makeSchoolInfographic(request, { schoolRecordId }, school.name)
 *
 * The figures are counted here: a page could send any.
 */
export async function makeSchoolInfographic(
  { service, db, session }: Pick<ApiRequest<Session>, "service" | "db" | "session">,
  place: Place,
  title: string,
): Promise<Infographic> {
  const usage = usageOf(db, place);
  if (!usage.total_items) {
    throw overtaken("There is nothing to show yet.", `Nobody has posted anything at ${title}.`);
  }
  // Neither drawings nor pages take control characters, nor half an emoji.
  const shown = title.slice(0, LONGEST_TITLE).replace(/[\p{Cc}\p{Cs}\p{Cn}]+/gu, " ");
  // Fonts and the drawing library are large.
  const { drawInfographic } = await import("./infographic_picture");
  const bytes = await drawInfographic(shown, usage);
  const name = grantFile({ service, session }, "png");
  await storeFile(service, name, Readable.from([Buffer.from(bytes)]));
  holdFile(db, name);
  db.put("infographic", { name, title: shown, create_date: service.now() });
  return { download_url: fileUrl(service, name), share_url: shareUrl(service, name) };
}

export function shareUrl({ pageOrigin }: Service, name: string): string {
  return `${pageOrigin}/pages/infographic/${name.replace(".png", "")}`;
}

/** Of the address of its picture. Nothing for any other picture. */
export function findInfographic({ db }: Pick<Service, "db">, address: string): InfographicRow | undefined {
  return db.get<InfographicRow>("SELECT name, title FROM infographic WHERE name = @name", {
    name: fileNameIn(address),
  });
}

/** For everybody who was given the address. */
export function infographicPage({ service, context }: ApiRequest): Response | Promise<Response> {
  const found = findInfographic(service, `${context.req.param("id")}.png`);
  if (!found) throw new NotFound();
  const { name, title } = found;
  const picture = fileUrl(service, name);
  return context.html(
    html`<!doctype html>
      <html lang="en">
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <meta property="og:title" content="${title} on Kivora" />
        <meta property="og:image" content="${picture}" />
        <title>${title} on Kivora</title>
        <style>
          body {
            margin: 0;
            background: #f2f5f8;
            text-align: center;
          }
          img {
            width: 100%;
            max-width: 720px;
          }
        </style>
        <img src="${picture}" alt="What ${title} does with Kivora" />
      </html>`,
    200,
    {
      "content-security-policy": `default-src 'none'; img-src ${service.filesOrigin}; style-src 'unsafe-inline'`,
    },
  );
}
