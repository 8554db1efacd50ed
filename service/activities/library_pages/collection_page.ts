/*
 * Draws the page of one collection: its heading, its activities cut into sections, and the
 * resources that go with it. `collectionPage` loads the row and the activities, has
 * `presentCollection` put them into shape, and lets `inSections` divide the same rows for the
 * cards. A collection that isn't found becomes a page with a message, not an error.
 */
import { html } from "hono/html";
import type { ActivityCollection } from "../../../src/core/records/activity";

import { activitiesOfCollection, collectionRow, presentCollection } from "../collections";
import type { ActivityRow } from "../../access/activities";
import type { PageRequest } from "./parts";
import { ICONS, type Markup } from "./parts";

/** Each heading stands before the activity whose place it names. */
function inSections(rows: ActivityRow[], { editorial_sections_json }: ActivityCollection) {
  const sections = editorial_sections_json?.sections ?? [];
  // Zero is always a beginning, so activities before the first section are drawn without a
  // heading. Places outside the list are dropped along with their headings, and the order matters
  // because each group ends where the next begins. With 5 rows and sections at 2, 2 and 7, the
  // places are 0 and 2: rows 0 to 1 without a heading, then rows 2 to 4 under both headings of
  // place 2.
  const places = [...new Set([0, ...sections.map(({ index }) => index)])]
    .filter((place) => place >= 0 && place < rows.length)
    .sort((one, other) => one - other);
  return places.map((place, number) => ({
    headings: sections.filter(({ index }) => index === place),
    rows: rows.slice(place, places[number + 1]),
  }));
}

/** What a teacher has put together; others find in it what they could find anyhow. */
export function collectionPage(request: PageRequest, id: string): { title: string; body: Markup } {
  const { service, session, cards, viewer } = request;
  const row = collectionRow(service, id);
  if (!row) {
    const title = "This collection no longer exists.";
    return { title, body: html`<p class="empty">${title}</p>` };
  }
  const rows = activitiesOfCollection(service, session, id);
  const collection = presentCollection(service, row, rows);
  const { name, description, theme, implementation_resources } = collection;
  // Ends up in `data-owner`, which `page.js` hands to the console with the menu request. A visitor
  // has no person id and so doesn't match an owner's.
  const isOwner = row.person_id === viewer.personId;
  return {
    title: name,
    body: html`<section class="heading" style="border-color: ${theme!.color}">
        <div>
          <h1 dir="auto">${name}</h1>
          <p dir="auto">${description}</p>
        </div>
        <button
          class="icon"
          data-action="collectionMenu"
          data-id="${id}"
          data-owner="${String(isOwner)}"
          aria-label="More Options"
        >
          ${ICONS.more}
        </button>
      </section>
      ${
        rows.length
          ? inSections(rows, collection).map(
              ({ headings, rows: own }) =>
                html`${headings.map(
                  ({ section_name, section_description }) =>
                    html`<h2 dir="auto">${section_name}</h2>
                      <p dir="auto">${section_description}</p>`,
                )}
                ${cards.draw(own)}`,
            )
          : html`<p class="empty">No activities here yet.</p>`
      }
      ${(implementation_resources?.resources ?? []).map(
        ({ title, description: words, cta, url }) =>
          html`<article class="resource">
            <h2 dir="auto">${title}</h2>
            <p dir="auto">${words}</p>
            ${url ? html`<a class="button" href="${url}" target="_blank" rel="noreferrer">${cta || "Open"}</a>` : ""}
          </article>`,
      )}`,
  };
}
