import { html } from "hono/html";
import { activitiesOfCollection, collectionRow, presentCollection } from "../collections";
import type { PageRequest } from "./index";
import { ICONS, type Markup } from "./parts";

/** What a teacher has put together; others find in it what they could find anyhow. */
export function collectionPage(request: PageRequest, id: string): { title: string; body: Markup } {
  const { service, session, cards, viewer } = request;
  const row = collectionRow(service, id);
  if (!row) {
    const title = "This collection no longer exists.";
    return { title, body: html`<p class="empty">${title}</p>` };
  }
  const { name, description, theme, implementation_resources } = presentCollection(service, row);
  const rows = activitiesOfCollection(service, session, id);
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
      ${rows.length ? cards.draw(rows) : html`<p class="empty">No activities here yet.</p>`}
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
