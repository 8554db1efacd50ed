/*
 * Reads, stores and pushes the JSON configurations of library pages, which the table library_page
 * keeps by environment and page. Staff may change a page in any environment but production; a push
 * replaces production's rows by those of beta and first keeps the old ones as prod_previous.
 * Reading and changing both go through requestedPage, so a name outside the two fixed lists ends
 * there.
 */
import {
  LIBRARY_ENVIRONMENTS,
  PUSH_CONFIRMATION,
  type LibraryEnvironment,
} from "../../../src/core/records/library_approval";
import { ARRANGED_PAGES, storedArrangement } from "../../activities/library_pages/arrangement";
import type { Database } from "../../database/database";
import { gone, refused } from "../../http/errors";
import { list } from "../../http/record_list";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";

/**
 * Compared with the length of a string, so it counts UTF-16 units and not bytes. Exactly 200,000
 * still passes.
 */
const LARGEST = 200_000;

export function pageIds() {
  return { page_ids: list(ARRANGED_PAGES) };
}

/**
 * Gives back the lists' own values and not the typed text, which is what narrows them to the known
 * types.
 */
function requestedPage({ parameters }: StaffRequest): { environment: LibraryEnvironment; page_id: string } {
  const environment = LIBRARY_ENVIRONMENTS.find((one) => one === parameters.text("environment"));
  const page_id = ARRANGED_PAGES.find((one) => one === parameters.text("page_id"));
  if (!environment || !page_id) throw gone("The library has no such page.");
  return { environment, page_id };
}

export function pageConfiguration(request: StaffRequest) {
  const { environment, page_id } = requestedPage(request);
  return { configuration_json: storedArrangement(request.db, environment, page_id) };
}

/** Production changes by a push alone. */
export function changePage(request: StaffRequest): void {
  const { db, parameters } = request;
  const { environment, page_id } = requestedPage(request);
  if (environment === "prod") throw refused("Production takes its pages from Beta.");
  const configuration = parameters.text("configuration_json");
  if (configuration.length > LARGEST) throw refused("This configuration is too long.");
  try {
    // The result is dropped: what is stored is the text as typed, with its spacing and order of
    // keys.
    JSON.parse(configuration);
  } catch {
    throw refused("JSON Syntax Error", "Invalid config -- please check your json syntax.");
  }
  db.put("library_page", { environment, page_id, configuration });
  noteDeed(request, `library_page.${page_id}`, `Changed the page in ${environment}`);
}

/** Teachers see the pages of beta from now on. */
export function pushPages(request: StaffRequest): void {
  const { db, parameters } = request;
  if (parameters.text("confirmation") !== PUSH_CONFIRMATION) throw refused("This push wasn't confirmed.");
  // The steps belong together, because copyPages empties its target before it fills it: half a
  // push would leave production without pages.
  db.transaction(() => {
    // A second press must not take away what the first one has kept.
    if (pagesIn(db, "beta") === pagesIn(db, "prod")) return;
    // This has to come before the next copy. With A in production and B in beta, prod_previous
    // gets A and production gets B; the other way round both would hold B.
    copyPages(db, "prod", "prod_previous");
    copyPages(db, "beta", "prod");
    noteDeed(request, "library_page", "Pushed all library pages from beta to production");
  });
}

/**
 * The fixed order makes equal pages give equal strings. The environment isn't selected, as it
 * would make the two sides differ every time.
 */
const pagesIn = (db: Database, environment: string) =>
  JSON.stringify(
    db.all(
      "SELECT page_id, configuration FROM library_page WHERE environment = @environment ORDER BY page_id",
      { environment },
    ),
  );

/** All pages at once: those that one side doesn't have are gone on the other, too. */
export function copyPages(db: Database, from: string, to: string): void {
  // The two names must differ: with the same one, the rows would be gone before they are read.
  db.remove("library_page", { environment: to });
  db.run(
    `INSERT INTO library_page (environment, page_id, configuration)
     SELECT @to, page_id, configuration FROM library_page WHERE environment = @from`,
    { from, to },
  );
}
