/*
 * Draws the page of one author: a heading from their profile, then the cards of what they have in
 * the community library. The id in the address is first turned into a person and checked against
 * the reader; only then are the profile and the activities asked for.
 */
import { html } from "hono/html";
import { findInLibrary } from "../library_search";
import { personOfProfile, presentProfile, seesProfile } from "../profiles";
import type { PageRequest } from "./parts";
import { furtherCards, ICONS, reachOf, type Markup } from "./parts";

/** An author, with what they have published for everybody. */
export function profilePage(request: PageRequest, id: string): { title: string; body: Markup } {
  const { service, cards, viewer } = request;
  const personId = personOfProfile(id);
  // An unknown id and a profile that the reader may not see get the same answer, so the page
  // doesn't tell which it was.
  if (!personId || !seesProfile(service.db, viewer.personId, personId)) {
    const title = "This profile no longer exists.";
    return { title, body: html`<p class="empty">${title}</p>` };
  }
  const { display_name, description, theme, profile_photo_url } = presentProfile(service, personId);
  // The search stays on the community shelf even for the author, so activities that aren't
  // published there don't appear on their own page either.
  const { rows, nextKey } = findInLibrary(service, {
    shelf: "community",
    personId: viewer.personId,
    author: personId,
    ...reachOf(request),
  });
  // `personId` is certain to be set by now, so a reader without an id doesn't pass for the owner.
  const isOwn = personId === viewer.personId;
  return {
    title: display_name,
    body: html`<section class="heading" style="border-color: ${theme!.color}">
        ${profile_photo_url ? html`<img class="person" src="${profile_photo_url}" alt="" />` : ""}
        <div>
          <h1 dir="auto">${display_name}</h1>
          <p dir="auto">${description}</p>
        </div>
        <button
          class="icon"
          data-action="${isOwn ? "profileMenu" : "otherProfileMenu"}"
          data-id="${id}"
          aria-label="More Options"
        >
          ${ICONS.more}
        </button>
      </section>
      ${
        rows.length
          ? cards.draw(rows)
          : html`<p class="empty">
              ${isOwn ? "Activities that you publish to the Community Library appear here." : "No published activities yet."}
            </p>`
      }
      ${furtherCards(request, nextKey)}`,
  };
}
