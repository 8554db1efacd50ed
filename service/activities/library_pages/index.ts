/*
 * Serves the library's pages as whole HTML documents, together with their style sheet, script and
 * font. `showPage` takes the path apart, picks a renderer from `PAGES` by its beginning, hands it
 * the viewer and the cards, and wraps the title and body it returns in the common document and
 * headers. `publicPagePath` works the other way round and turns an address of the app into the
 * path of such a page.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { html } from "hono/html";
import type { ActivityViewer } from "../../access/activities";
import type { Api, ApiRequest } from "../../http/api";
import { NotFound } from "../../http/errors";
import { anyone, type Session } from "../../rights";
import { collectionPage } from "./collection_page";
import { lessonPage } from "./lesson_page";
import { Cards, type Markup, type PageRequest } from "./parts";
import { profilePage } from "./profile_page";
import { relatedActivities, shelfPage } from "./shelf_pages";

/**
 * The pages of the activity library, which the console shows in a frame. They only show: what somebody does with them
 * they hand to the console, by `page.js`.
 */

interface Shown {
  title: string;
  body: Markup;
}

/**
 * `id` is what remains of the path after the matched beginning: "collection/abc" gives "abc",
 * while the shelves, whose beginning is empty, get the whole path, such as "community". `showPage`
 * awaits the result, so a renderer may be asynchronous or not.
 */
type Page = (request: PageRequest, id: string) => Shown | Promise<Shown>;

/** By the beginning of their address; what follows is the id. */
const PAGES: Record<string, Page> = {
  "collection/": collectionPage,
  "profile/": profilePage,
  "kivora/activity/": lessonPage,
  related_activities: relatedActivities,
  "": shelfPage,
};

const here = (file: string) => new URL(file, import.meta.url);
/**
 * Found by Node's package lookup while the module loads, so a missing font package stops the start
 * and not a later request.
 */
const nunito = createRequire(import.meta.url).resolve(
  "@fontsource-variable/nunito/files/nunito-latin-wght-normal.woff2",
);

/** The page takes the app's own colours and sizes. */
const ASSETS: Record<string, { files: (URL | string)[]; type: string }> = {
  "page.css": {
    files: [here("../../../src/design/theme/tokens.css"), here("page.css")],
    type: "text/css; charset=utf-8",
  },
  "page.js": { files: [here("page.js")], type: "text/javascript; charset=utf-8" },
  "nunito.woff2": { files: [nunito], type: "font/woff2" },
};

export function addLibraryPages(api: Api): void {
  // Registered ahead of the wildcard below, which matches these addresses too; Hono tries handlers
  // in the order of their registration.
  api.app.get("/pages/activity_library/assets/:file", (context) => {
    const name = context.req.param("file");
    // Only names listed in `ASSETS` get further, and the address itself never becomes a file path.
    // `hasOwn` keeps out inherited names such as "constructor".
    if (!Object.hasOwn(ASSETS, name)) throw new NotFound();
    const { files, type } = ASSETS[name]!;
    const bytes = Buffer.concat(files.map((file) => readFileSync(file)));
    return context.body(new Uint8Array(bytes), 200, {
      "content-type": type,
      "cache-control": "public, max-age=3600",
      "x-content-type-options": "nosniff",
    });
  });
  api.open("/pages/activity_library/*", anyone, showPage);
  // What people type, and visitors come back to.
  api.app.get("/activities", (context) => context.redirect("/pages/activity_library/community"));
}

/** The page that visitors may read in place of a screen of the library. */
export function publicPagePath({ parameters }: ApiRequest): { canonical_path: string } {
  const search = new URLSearchParams(parameters.optionalText("webapp_path")?.split("?")[1]);
  const places = { premium_activity: "kivora/activity/", profile: "profile/", collection: "collection/" };
  // The order of `places` decides when several parameters are set, and empty values count as
  // absent. "library?collection=a b&subject=Math" becomes
  // "/pages/activity_library/collection/a%20b?subject=Math"; with none of the three the result is
  // the community page.
  const [name, beginning] = Object.entries(places).find(([parameter]) => search.get(parameter)) ?? [];
  const page = beginning ? beginning + encodeURIComponent(search.get(name!)!) : "community";
  const query = new URLSearchParams(
    ["grade_level", "subject", "query"].flatMap((one) => (search.get(one) ? [[one, search.get(one)!]] : [])),
  );
  return { canonical_path: `/pages/activity_library/${page}${query.size ? `?${query}` : ""}` };
}

function pathOf(address: string): string {
  try {
    // Undoes the encoding of `publicPagePath`. It throws on a broken escape such as "%zz", which
    // the catch turns into a page that isn't found.
    return decodeURIComponent(new URL(address).pathname);
  } catch {
    // Somebody has typed it, or cut a link short.
    throw new NotFound();
  }
}

async function showPage(request: ApiRequest<Session | null>): Promise<Response> {
  const { service, session, context } = request;
  const path = pathOf(context.req.url).replace("/pages/activity_library/", "");
  const viewer: ActivityViewer = { relation: "reader", personId: session?.personId };
  const isInLms = request.parameters.flag("is_lti");
  // The first match wins, so the empty beginning has to stay last in `PAGES`: it matches every
  // path, and thereby also keeps the `!` true.
  const beginning = Object.keys(PAGES).find((name) => path.startsWith(name))!;
  const cards = new Cards(service, viewer);
  const { title, body } = await PAGES[beginning]!(
    { ...request, viewer, cards, path },
    path.slice(beginning.length),
  );
  // The body depends on who is asking and on the copies they hold, so no cache may keep it.
  context.header("cache-control", "no-store");
  // Inline styles are needed for the theme colour in the heading of a collection. Within a
  // learning platform `frame-ancestors` is left out, and as it doesn't fall back to `default-src`,
  // pages of other origins can then frame this one. The whitespace is folded because a header
  // value can't hold line breaks.
  context.header(
    "content-security-policy",
    `default-src 'none'; script-src 'self'; style-src 'self' 'unsafe-inline'; font-src 'self'; connect-src 'self'; form-action 'self';
     img-src 'self' data: ${service.filesOrigin}; base-uri 'none';
     ${isInLms ? "" : "frame-ancestors 'self'"}`.replace(/\s+/g, " "),
  );
  // `page.js` reads `data-lms` from the root element to carry `is_lti` on to links and forms.
  return context.html(
    html`<!doctype html>
      <html lang="en" ${isInLms ? "data-lms" : ""} ${session ? "" : "data-visitor"}>
        <head>
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width, initial-scale=1" />
          <title>${title}</title>
          <link rel="stylesheet" href="/pages/activity_library/assets/page.css" />
          <script src="/pages/activity_library/assets/page.js" defer></script>
        </head>
        <body>
          <main>${body}</main>
        </body>
      </html>`,
  );
}
