/*
 * Draws the shelves of the library and the related activities below an opened one. The address and
 * its parameters become one `LibraryQuestion`, which drives the toolbar, the search and the links
 * that lead on. The community shelf opens with a board for each subject that has something; as
 * soon as a subject, words or a start key are given, it shows a plain list like the other shelves.
 */
import { html } from "hono/html";
import { schoolLibraries, type ActivityRow } from "../../access/activities";
import { collectionsOf, presentCollection } from "../collections";
import { findInLibrary, type LibraryQuestion, type Shelf } from "../library_search";
import { nextTurn } from "../../pauses";
import { subjectOf, SUBJECTS } from "../subjects";
import { arrangementOf, type LibraryBoard } from "./arrangement";
import type { PageRequest } from "./parts";
import { collectionCards, furtherCards, gradeName, ICONS, reachOf, withChange, type Markup } from "./parts";

/**
 * Serves the other shelves too, when they hold something but nothing that fits the question.
 */
const NONE_FIT = "No activities fit. Try other words, or another grade.";

/**
 * The keys are also the names by which addresses reach the shelves, through `SHELVES_BY_NAME`.
 */
const SHELVES: Record<Shelf, { title: string; empty: string }> = {
  community: { title: "Community Library", empty: NONE_FIT },
  kivora: { title: "Kivora Lessons", empty: "There are no lessons here. Your school may have hidden them." },
  school: {
    title: "School Library",
    empty: "Nothing here yet. Activities that you and your colleagues publish to your school appear here.",
  },
  my_library: {
    title: "My Library",
    empty: "Nothing here yet. Save activities from the other libraries, or create your own.",
  },
};

const ON_A_BOARD = 4;
/**
 * The choices of the toolbar. "other" can be searched for here, though the cards don't show it.
 */
const GRADES = ["Pre-K", "K", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12", "other"];

/** Links may also say whose activities they lead to. */
const SHELVES_BY_NAME = new Map<string, Shelf>([
  ...(Object.keys(SHELVES) as Shelf[]).map((shelf) => [shelf, shelf] as const),
  ["my_activities", "my_library"],
  ["my_activities_with_no_collection", "my_library"],
  ["school_activities", "school"],
  ["district", "school"],
]);

/** Whatever names no other page shows the community: also the addresses at which the console shows an activity. */
function shelfIn(path: string): Shelf {
  // Only the first part of the path counts: "school_activities/x" leads to the school shelf, while
  // an empty path leads to the community.
  return SHELVES_BY_NAME.get(path.split("/", 1)[0]!) ?? "community";
}

function questionOf(request: PageRequest): LibraryQuestion {
  const { parameters, viewer, path } = request;
  const subject = parameters.optionalText("subject");
  // A subject may come as keyword or as display name and leaves as keyword, which is what the
  // search compares. One that matches neither is dropped, and the page then behaves as if no
  // subject had been chosen.
  return {
    shelf: shelfIn(path),
    personId: viewer.personId,
    grade: parameters.optionalText("grade_level"),
    // The console's addresses name it in their own way.
    subject: SUBJECTS.find(({ keyword, display_name }) => [keyword, display_name].includes(subject ?? ""))
      ?.keyword,
    query: parameters.optionalText("query"),
    school: parameters.optionalText("school_or_district"),
    ...reachOf(request),
  };
}

export async function shelfPage(request: PageRequest): Promise<{ title: string; body: Markup }> {
  const { service, cards, viewer, parameters } = request;
  const question = questionOf(request);
  const { shelf, subject, query, school, startKey } = question;
  const { title, empty } = SHELVES[shelf];
  // A grade or a school alone doesn't count as asking: the boards stay, and the grade narrows what
  // stands on them.
  const isAsked = Boolean(subject ?? query ?? startKey);
  const page = arrangementOf(request, shelf);
  const chosen = isAsked ? [] : chosenBoards(request, question, page.boards);
  const boards = shelf === "community" && !isAsked ? await boardsOf(request, question) : [];
  // Boards take the place of the list, and without a next key there is no link below them. If no
  // subject has anything to show, the list is searched after all.
  const { rows, nextKey } = boards.length
    ? { rows: [] as ActivityRow[], nextKey: undefined }
    : findInLibrary(service, question);
  // Runs only when the page has neither boards nor rows. It searches the shelf again without
  // grade, subject and words; one row is enough to know that the question was too narrow and the
  // shelf isn't empty. If a school has activities but none for grade 12, the reader is told to try
  // another grade.
  const whyEmpty = () => {
    const { rows: all } = findInLibrary(service, { shelf, school, personId: viewer.personId, limit: 1 });
    return all.length ? NONE_FIT : empty;
  };
  // Just added by a link: it stands in front, wherever it belongs.
  const addedId = parameters.optionalText("recently_added_prompt_id");
  // Collections belong to the front of My Library. They go away while the reader searches by words
  // or pages on, but stay when a subject is chosen.
  const collections =
    shelf === "my_library" && !query && !startKey && viewer.personId
      ? collectionsOf(service, viewer.personId).map((row) => presentCollection(service, row))
      : [];
  // The sort moves the added activity to the front of the rows already found and, being stable,
  // leaves the others newest first. If it isn't among them, nothing moves. The heading prefers the
  // chosen subject, then the title from the arrangement, then the shelf's own; above boards
  // without an arranged title it is hidden.
  return {
    title,
    body: html`${toolbar(request, question)} ${shelf === "my_library" ? collectionCards(collections) : ""}
      <h1 class="${boards.length && !page.title ? "hidden" : ""}">
        ${subject ? subjectOf(subject).display_name : page.title || title}
      </h1>
      ${page.introduction && !isAsked ? html`<p>${page.introduction}</p>` : ""} ${chosen} ${boards}
      ${boards.length || rows.length ? "" : html`<p class="empty">${whyEmpty()}</p>`}
      ${
        rows.length
          ? cards.draw(
              rows.toSorted(
                (one, other) => Number(other.prompt_id === addedId) - Number(one.prompt_id === addedId),
              ),
            )
          : ""
      }
      ${furtherCards(request, nextKey)}`,
  };
}

/** What Kivora's editors have put together, as far as it stands on this shelf. */
function chosenBoards(
  { service, cards }: PageRequest,
  question: LibraryQuestion,
  boards: LibraryBoard[],
): Markup[] {
  return boards.flatMap(({ title, prompt_ids: ids }) => {
    // The ids are added to the question instead of replacing it, so a chosen activity still has to
    // stand on this shelf and fit the grade. The limit follows the ids, as the usual page length
    // would cut a longer board short.
    const { rows } = findInLibrary(service, { ...question, ids, limit: ids.length });
    if (!rows.length) return [];
    // The search answers newest first, so the editors' order has to be restored: for ids a, b, c
    // and found rows c, a the board shows a, c.
    const inOrder = rows.toSorted((one, other) => ids.indexOf(one.prompt_id) - ids.indexOf(other.prompt_id));
    return html`<section>
      <header><h2 dir="auto">${title}</h2></header>
      ${cards.draw(inOrder, "board")}
    </section>`;
  });
}

/** What there is of each subject, the fullest board first; one that has nothing is left out. */
async function boardsOf(request: PageRequest, question: LibraryQuestion): Promise<Markup[]> {
  const { service, cards } = request;
  const boards = [];
  for (const subject of SUBJECTS) {
    const found = findInLibrary(service, { ...question, subject: subject.keyword, limit: ON_A_BOARD });
    boards.push({ ...subject, ...found });
    // Waiting here hands control back between two searches, so going through all subjects isn't
    // one unbroken stretch of work.
    await nextTurn();
  }
  // Boards with equally many cards keep the order of `SUBJECTS`, because the sort is stable: 2, 0,
  // 4 and 4 cards become 4, 4 and 2. `filter` has made a new array, so sorting in place is no
  // matter.
  const filled = boards
    .filter(({ rows }) => rows.length)
    .sort((one, other) => other.rows.length - one.rows.length);
  // A next key means that the subject has more than the board holds. The link sets the subject,
  // which makes the page a plain list, and keeps the grade.
  return filled.map(({ keyword, display_name, rows, nextKey }) => {
    return html`<section>
      <header>
        <h2>${display_name}</h2>
        ${nextKey ? html`<a href="${withChange(request, { subject: keyword })}">See All</a>` : ""}
      </header>
      ${cards.draw(rows, "board")}
    </section>`;
  });
}

/**
 * Submitting sends only the fields of the form, so a new search starts at the top without an old
 * start key. The grade menu sends "All" for no grade, which the search knows to ignore. The menu
 * of schools needs at least two places to choose from.
 */
function toolbar(
  { service, viewer }: PageRequest,
  { shelf, grade, subject, query, school }: LibraryQuestion,
): Markup {
  const { schools, districts } = viewer.personId
    ? schoolLibraries(service.db, viewer.personId)
    : { schools: [], districts: [] };
  const places = [
    ...schools.map(({ org_id, name }) => [org_id, name] as const),
    ...districts.map(({ district_id, name }) => [district_id, name] as const),
  ];
  // On the way back a browser would fill in what was last typed here, above a list that it doesn't belong to.
  return html`<form class="toolbar" autocomplete="off" action="/pages/activity_library/${shelf}">
    <label class="search">
      ${ICONS.search}
      <input
        type="search"
        name="query"
        value="${query ?? ""}"
        placeholder="Search activities"
        aria-label="Search activities"
      />
    </label>
    ${choice("grade_level", "Grade", grade ?? "All", [["All", "All Grades"], ...GRADES.map((one) => [one, gradeName(one)] as const)])}
    ${choice("subject", "Subject", subject ?? "", [
      ["", "All Subjects"],
      ...SUBJECTS.map(({ keyword, display_name }) => [keyword, display_name] as const),
    ])}
    ${
      shelf === "school" && places.length > 1
        ? choice("school_or_district", "School", school ?? "", [["", "All Schools and Districts"], ...places])
        : ""
    }
    <button type="button" class="button" data-action="create">${ICONS.add} Create Activity</button>
  </form>`;
}

function choice(name: string, label: string, chosen: string, options: (readonly [string, string])[]): Markup {
  // If `chosen` matches no option, none is marked and the browser shows the first, which in these
  // menus stands for everything.
  return html`<select name="${name}" aria-label="${label}">
    ${options.map(
      ([value, text]) =>
        html`<option value="${value}" ${value === chosen ? "selected" : ""}>${text}</option>`,
    )}
  </select>`;
}

/** More of the same subject, below an activity that somebody looks at. */
export function relatedActivities(request: PageRequest): { title: string; body: Markup } {
  const { service, cards, parameters, viewer } = request;
  const shownId = parameters.optionalText("library_prompt_id");
  // The parameter may hold several display names with commas between. The first match in the order
  // of `SUBJECTS` wins, not the first one named. If none matches, the whole shelf is searched and
  // the heading says "More Activities".
  const names = (parameters.optionalText("subject") ?? "").split(",");
  const subject = SUBJECTS.find(({ display_name }) => names.includes(display_name));
  // Takes the shelf from the address that the reader is on: ".../activity_library/school/x" gives
  // "school". Without a match the empty name leads to the community shelf.
  const path = /activity_library\/([a-z_]+)/.exec(parameters.optionalText("path") ?? "")?.[1] ?? "";
  const question = { shelf: shelfIn(path), personId: viewer.personId, subject: subject?.keyword };
  // One more than the board holds, because the activity being looked at may be among them: of 5
  // found, 4 are left without it. If it isn't there, `slice` cuts the fifth.
  const { rows } = findInLibrary(service, { ...question, limit: ON_A_BOARD + 1 });
  const others = rows.filter(({ prompt_id }) => prompt_id !== shownId).slice(0, ON_A_BOARD);
  return {
    title: "Related Activities",
    body: others.length
      ? html`<section>
          <header><h2>More ${subject?.display_name ?? "Activities"}</h2></header>
          ${cards.draw(others, "board")}
        </section>`
      : html``,
  };
}
