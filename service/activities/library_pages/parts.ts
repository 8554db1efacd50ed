/*
 * Builds the HTML pieces that the library's pages have in common: cards of activities, tiles of
 * collections, and the link that carries a list on. A page hands its rows to the card drawer,
 * which looks up the reader's copies for the whole list in one query, has the rows presented, and
 * turns them into list items. Paging runs in a circle: `reachOf` reads the start key and the
 * length from the address, the page searches with them, and `furtherCards` writes the next key
 * into a new address through `withChange`.
 */
import { html, raw } from "hono/html";
import type { Activity, ActivityCollection } from "../../../src/core/records/activity";
import type { ActivityRow, ActivityViewer } from "../../access/activities";
import type { Service } from "../../service";
import { PAGE_LENGTH, type LibraryQuestion } from "../library_search";
import { presentActivities } from "../presenters";
import type { ApiRequest } from "../../http/api";

export interface PageRequest extends ApiRequest {
  viewer: ActivityViewer;
  cards: Cards;
  /** What follows "/pages/activity_library/". */
  path: string;
}

/** Text that may stand in a page: `html` escapes all that people have written. */
export type Markup = ReturnType<typeof html>;

/**
 * `raw` keeps the drawing from being escaped, so what goes in has to be markup written in the
 * code, not text from people.
 */
const icon = (drawing: string) =>
  raw(
    `<svg width="24" height="24" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">${drawing}</svg>`,
  );

export const ICONS = {
  save: icon(
    `<path d="M12 20C6.5 16.7 3.5 13.2 3.5 9.4A4.7 4.7 0 0 1 12 6.7a4.7 4.7 0 0 1 8.5 2.7c0 3.8-3 7.3-8.5 10.6z"/>`,
  ),
  search: icon(`<circle cx="10.5" cy="10.5" r="7"/><path d="M16 16l5 5"/>`),
  add: icon(`<path d="M12 4.5v15M4.5 12h15"/>`),
  more: icon(
    `<g fill="currentColor" stroke="none"><circle cx="5" cy="12" r="2"/><circle cx="12" cy="12" r="2"/><circle cx="19" cy="12" r="2"/></g>`,
  ),
  folder: icon(
    `<path d="M3 17.5v-11A2.5 2.5 0 0 1 5.5 4h3.2c.6 0 1.2.2 1.6.7L12 6.5h6.5A2.5 2.5 0 0 1 21 9v8.5a2.5 2.5 0 0 1-2.5 2.5h-13A2.5 2.5 0 0 1 3 17.5z"/><path d="M3 10.5h18"/>`,
  ),
};

const GRADE_NAMES: Record<string, string> = {
  "Pre-K": "Pre-K",
  K: "K",
  other: "Other",
  "1": "1st Grade",
  "2": "2nd Grade",
  "3": "3rd Grade",
};

/**
 * Grades without a name of their own get "th": "4" becomes "4th Grade" and "12" becomes "12th
 * Grade". Nothing checks that the value is a number.
 */
export function gradeName(grade: string): string {
  return GRADE_NAMES[grade] ?? `${grade}th Grade`;
}

/** Presents activities to the reader of a page, with the copies that they have of them. */
export class Cards {
  constructor(
    private readonly service: Service,
    private readonly viewer: ActivityViewer,
  ) {}

  /**
   * The relation is decided row by row, because one list can mix the reader's activities with
   * those of others. The spread makes a new viewer, so the shared one keeps its relation. A row
   * without an author (null) doesn't match a reader without an id (undefined).
   */
  present(rows: ActivityRow[]): Activity[] {
    return presentActivities(this.service, rows, ({ author_id }) =>
      author_id === this.viewer.personId ? { ...this.viewer, relation: "author" } : this.viewer,
    );
  }

  /** The id of the reader's own activity or saved copy, by the activity on the page. */
  copiesOf(ids: string[]): Map<string, string> {
    // AND binds tighter than OR here: a row counts if it is the activity itself, or if it was
    // saved from it. Say the reader wrote A and saved C as B: asking for A, C and D gives A → A
    // and C → B, and D has no entry.
    const { personId } = this.viewer;
    const rows = this.service.db.all<{ prompt_id: string; copy_id: string }>(
      `SELECT value AS prompt_id, prompt_id AS copy_id FROM json_each(@ids) JOIN activity
         ON prompt_id = value OR source_id = value AND is_saved = 1
       WHERE author_id = @personId AND class_id IS NULL AND state != 'shared'`,
      { ids: JSON.stringify(ids), personId },
    );
    return new Map(rows.map(({ prompt_id, copy_id }) => [prompt_id, copy_id]));
  }

  /**
   * All copies are fetched before the first card is drawn, so the cards need no query of their own
   * for them. The callers show their own text for an empty list instead of calling this.
   */
  draw(rows: ActivityRow[], kind: "grid" | "board" = "grid"): Markup {
    const copies = this.copiesOf(rows.map(({ prompt_id }) => prompt_id));
    return html`<ul class="${kind}">
        ${this.present(rows).map((activity) => this.#card(activity, copies.get(activity.prompt_id)))}
      </ul>
      ${kind === "board" ? html`<div class="plank"></div>` : ""}`;
  }

  #card(activity: Activity, copyId: string | undefined): Markup {
    const { prompt_id, name, lesson_type, preview_item, library_audiences, permissions } = activity;
    // A saved copy that stands in the reader's own library is also found as its own copy. The
    // permission tells the two apart: what can be removed from the personal library gets the
    // pressed save button, the rest the button for collections.
    const isOwn = copyId === prompt_id && !permissions?.can_remove_from_personal_library;
    const picture = preview_item?.versioned_asset_base_url;
    const isLesson = lesson_type === "lesson_container";
    // What somebody has left to their school isn't Kivora's.
    const isOfSchool = library_audiences?.objects.includes("org");
    // The public name comes first. Without one, an activity shared with a school shows no author
    // line at all, and any other is put down to Kivora.
    const writer = activity.public_display_name ?? (isOfSchool ? undefined : "Kivora");
    // Lessons link to a page of their own; other activities get a fragment and the "open" action
    // for the page's script. That attribute goes through `raw`, since `html` would escape its
    // quotes. Without a picture the card shows the activity's text in its place.
    return html`<li class="card" data-prompt-id="${prompt_id}" data-user-prompt-id="${copyId ?? ""}">
      <a
        class="open"
        href="${isLesson ? lessonPath(prompt_id, isOwn) : `#${prompt_id}`}"
        ${isLesson ? "" : raw('data-action="open"')}
      >
        <span class="picture"
          >${picture ? html`<img src="${picture}?w=560&h=420" alt="" loading="lazy" />` : html`<span>${activity.text}</span>`}</span
        >
        <span class="name" dir="auto">${name}</span>
      </a>
      ${
        isOwn
          ? html`<button class="icon" data-action="collect" aria-label="Add to Collection: ${name}">
              ${ICONS.folder}
            </button>`
          : html`<button
              class="icon save"
              data-action="save"
              aria-pressed="${String(Boolean(copyId))}"
              aria-label="Save Activity: ${name}"
            >
              ${ICONS.save}
            </button>`
      }
      ${facts(activity)} ${writer ? html`<span class="author" dir="auto">Created by: ${writer}</span>` : ""}
    </li>`;
  }
}

/** The console's tabs tell Kivora's lessons from the teacher's own by the address. */
function lessonPath(promptId: string, isOwn: boolean): string {
  return `/pages/activity_library/kivora/activity/${encodeURIComponent(promptId)}${isOwn ? "" : "?tab=school"}`;
}

/** To who comes back to a list of which they had seen more. */
const MOST_SHOWN = 10 * PAGE_LENGTH;

/** Which part of a long list the page shows. */
export const reachOf = ({ parameters }: PageRequest): Pick<LibraryQuestion, "startKey" | "limit"> => ({
  startKey: parameters.optionalText("start_key"),
  limit: parameters.amount("shown", PAGE_LENGTH, MOST_SHOWN),
});

/** The link below a list that goes on. */
export function furtherCards(request: PageRequest, nextKey: string | undefined): Markup | string {
  // No next key means that the list ends here, so there is nothing to link to.
  if (!nextKey) return "";
  return html`<a class="button" data-action="showMore" href="${withChange(request, { start_key: nextKey })}"
    >Show More Activities</a
  >`;
}

/** The same page, asked differently. */
export function withChange({ context }: PageRequest, changes: Record<string, string>): string {
  const { pathname, searchParams } = new URL(context.req.url);
  // A start key belongs to the list that it came from, so both paging values go before the changes
  // are set; the other order would delete a new start key again. With `{ start_key: "b" }`,
  // "?grade_level=3&start_key=a&shown=48" becomes "?grade_level=3&start_key=b".
  for (const name of ["start_key", "shown"]) searchParams.delete(name);
  for (const [name, value] of Object.entries(changes)) searchParams.set(name, value);
  return `${pathname}?${searchParams}`;
}

/**
 * Sets the order in which grades are shown, whatever order an activity stores them in. "other"
 * isn't in it and therefore doesn't appear on cards.
 */
const ORDER = ["Pre-K", "K", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12"];

/** By what teachers choose before they open one: the same wherever the library shows an activity. */
export function facts({ grade_levels }: Activity): Markup {
  return html`<span class="facts">${grades(grade_levels ?? [])}</span>`;
}

function grades(levels: string[]): Markup[] {
  // More than three grades shrink to a range from the lowest to the highest, even with gaps
  // between: "5", "K", "3", "4" gives "K – 5th Grade". Up to three are named one by one: "2", "1"
  // gives "1st Grade" and "2nd Grade".
  const known = ORDER.filter((grade) => levels.includes(grade));
  const shown = known.length > 3 ? [`${known[0]} – ${gradeName(known.at(-1)!)}`] : known.map(gradeName);
  return shown.map((grade) => html`<span>${grade}</span>`);
}

export function collectionCards(collections: ActivityCollection[]): Markup {
  return html`<ul class="collections">
    ${collections.map(
      ({ prompt_collection_id, name, theme, prompt_count }) =>
        html`<li>
          <a
            href="/pages/activity_library/collection/${prompt_collection_id}"
            style="border-color: ${theme?.color ?? ""}"
          >
            <b dir="auto">${name}</b> ${prompt_count === 1 ? "1 activity" : `${prompt_count} activities`}
          </a>
        </li>`,
    )}
  </ul>`;
}
