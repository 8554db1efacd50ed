/*
 * Keeps the state of choosing a school over three pages: viewing one, searching, and adding one.
 * The school on show is the loaded details or, until they arrive, the record that was given or
 * chosen. Choosing and creating both post to the server and end in #take, which adopts the school
 * from the reply, loads its details, updates the session and returns to the view page. Leaving
 * closes the dialog with the session's current school.
 */
import { action, computed, observable, observableRef } from "mobx";
import { accountSession, setCurrentSchool } from "../../console/account/account_session";
import { orTell } from "../../console/alerts/or_tell";
import { locationService } from "../../console/data/location_service";
import { schoolDirectory, type LocatedSchool } from "../../console/data/school_directory";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { trackingService } from "../../console/tracking/tracking_service";
import type { Place } from "../../console/elements/place_picker";
import { post } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import type { SchoolRecord } from "../../core/records/school";
import { Loaded } from "../../core/store/loaded";
import { tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

export type SchoolPage = "view_school" | "school_search" | "create_school";

export interface SchoolChoiceOptions {
  /** Proposed by a mail, where there is no `school`. */
  schoolId?: string;
  school?: SchoolRecord | null;
  startPage?: SchoolPage;
}

/** The school at which a teacher says they are. Closes with it. */
export class SchoolChoice extends PagedModel<SchoolPage, SchoolRecord | null> {
  /** As it was given or chosen. Its people come with the details. */
  @observableRef accessor #known: SchoolRecord | null;
  @observableRef accessor details: Loaded<SchoolRecord> | undefined;
  /** Until somebody searches. */
  readonly suggestions = new Loaded(
    async () => {
      const schools = await schoolDirectory.loadSchoolSuggestions();
      // An empty list isn't tracked as a view of suggestions.
      if (schools.length) trackingService.trackCustomPageView("/school/school_search/suggestions");
      return schools;
    },
    { whenNeeded: true },
  );
  /**
   * Undefined means that no search stands; the dialog then shows the suggestions.
   */
  @observableRef accessor found: Loaded<LocatedSchool[]> | undefined;
  @observable accessor typed = "";
  /**
   * Stays as it was at the start, so a page can tell whether the dialog was opened on it.
   */
  readonly firstPage: SchoolPage;
  readonly #schoolId: string | undefined;
  /**
   * Read once per dialog, so that the searches and the log entries about them agree even if the
   * flag changes meanwhile.
   */
  readonly #findsSimilar = flagStore.isOn("school-search-query-expansion");

  constructor(dialog: OpenDialog<SchoolRecord | null>, { schoolId, school, startPage }: SchoolChoiceOptions) {
    super(dialog, startPage ?? "view_school");
    this.firstPage = this.page;
    this.#known = school ?? null;
    this.#schoolId = schoolId;
  }

  get school(): SchoolRecord | null {
    // Falls back to the known record while the details load or after they fail, so the name stays
    // on show.
    return this.details?.value ?? this.#known;
  }

  /** The school is somebody else's guess. */
  get isProposed(): boolean {
    // With a schoolId given, a loaded school counts as proposed until the teacher takes one. #take
    // then sets #chosenId to the id of the school on show, and the two match, even if it is the
    // proposed one.
    return Boolean(this.#schoolId) && this.school?.school_record_id !== this.#chosenId;
  }

  @observable accessor #chosenId: string | undefined;

  override start(): void {
    this.#notePage();
    // A given record is loaded again by its id to get the details. With neither a record nor an
    // id, details stay undefined and the page offers the search.
    const id = this.school?.school_record_id ?? this.#schoolId;
    if (id) this.#load(id);
  }

  override leave(): void {
    this.dialog.close(accountSession.currentSchool);
  }

  override open(page: SchoolPage): void {
    super.open(page);
    // Must follow super.open, because it reports the page that is now open.
    this.#notePage();
    if (page === "school_search") this.#openSearch();
    if (page === "create_school") this.#log("create_school");
  }

  /**
   * Doesn't empty the search itself, unlike open, so the way back from adding a school leads to
   * the same words and results.
   */
  override returnTo(page: SchoolPage): void {
    super.returnTo(page);
    this.#notePage();
  }

  #notePage(): void {
    // The schoolId comes first, even after a choice: a dialog opened with one reports
    // "/school/school" for its view page throughout.
    const home = this.#schoolId ? "school" : this.school ? "your_school" : "find_your_school";
    trackingService.trackCustomPageView(`/school/${this.page === "view_school" ? home : this.page}`);
  }

  @action #load(schoolId: string): void {
    // A new Loaded for each id keeps a late answer for the former school out of sight: it settles
    // in an object that details no longer points to.
    this.details = new Loaded(() => schoolDirectory.loadSchool(schoolId));
  }

  /** A school whose administrators have added the teacher isn't theirs to change. */
  get isFixed(): boolean {
    const { org_id } = this.school ?? {};
    // The check for an org_id comes first, so that a school without one can't count as a match.
    return Boolean(org_id) && accountSession.teachesOrgs.some((school) => school.org_id === org_id);
  }

  /** The teacher's other schools. */
  @computed get otherSchools(): string[] {
    const schools = accountSession.teachesOrgs;
    // A teacher of a single org gets an empty list, whichever school is on show.
    if (!this.school || schools.length < 2) return [];
    return schools.filter(({ org_id }) => org_id !== this.school!.org_id).map(({ name }) => name);
  }

  /* Searching */

  @action #openSearch(): void {
    this.typed = "";
    this.found = undefined;
  }

  type = (text: string): void => {
    this.typed = text;
  };

  /** An empty field brings back the suggestions. */
  search = (): void => {
    const name = this.typed.trim();
    // As each search replaces the whole Loaded, neither an old list nor a slow answer to an
    // earlier name can appear under the new one.
    this.found = name ? new Loaded(() => this.#find(name)) : undefined;
  };

  async #find(name: string): Promise<LocatedSchool[]> {
    const schools = await schoolDirectory.searchForSchools(name, this.#findsSimilar);
    // Reached once the directory has answered; a failed search throws before it is tracked or
    // logged.
    trackingService.trackCustomPageView("/school/school_search/search_results");
    this.#log("search_schools");
    return schools;
  }

  choose = async ({ school_record_id }: SchoolRecord): Promise<void> => {
    const params = { school_record_id };
    const reply = await this.once(() =>
      orTell(post<{ school_record: SchoolRecord }>("/api/person/teacher/update_school_record", params)),
    );
    // Without a reply nothing is taken over: the former school and the page stay.
    if (!reply) return;
    this.#take(reply.school_record);
    this.#log("selected_school");
  };

  /**
   * One action, so that observers don't see the new school while it still counts as proposed. The
   * new load matters for the name too: the former details, if left in place, would win over
   * #known.
   */
  @action #take(school: SchoolRecord): void {
    this.#known = school;
    this.#chosenId = school.school_record_id;
    this.#load(school.school_record_id);
    setCurrentSchool(school);
    this.returnTo("view_school");
  }

  #log(event: string): void {
    const params = { event, is_query_expansion_enabled: this.#findsSimilar };
    // A failed log entry is dropped silently, as nothing in the dialog depends on it.
    post("/api/school/log_query_expansion", params, { onlyNow: true }).catch(() => {});
  }

  /* A school that the directory lacks */

  @observable accessor name = "";
  @observable accessor city = "";
  @observableRef accessor region: Place | undefined;
  @observableRef accessor country: Place | undefined = countryOfLanguage();

  @action chooseCountry = (country: Place): void => {
    // The region belongs to the former country and goes with it; otherwise Texas could be sent
    // along with Canada.
    this.country = country;
    this.region = undefined;
  };

  get isComplete(): boolean {
    // Spaces alone don't count as input.
    return Boolean(this.name.trim() && this.city.trim() && this.region?.name.trim() && this.country);
  }

  create = async (): Promise<void> => {
    const { name, city, region, country } = this;
    // The button can be pressed while something is missing, so the check is made here. The message
    // uses the country's own word for its regions, or "region" where there is none.
    if (!this.isComplete) {
      const title = locationService.regionTitleForCountryCode(country?.code)?.toLowerCase() ?? "region";
      void tell({ message: `Please enter at least a name, city, country, and ${title} for your school.` });
      return;
    }
    // The assertions below rest on isComplete. A region without a code is sent by its name.
    const params = {
      associate_to_user: true,
      school_name: name,
      city,
      state: region!.code ?? region!.name,
      country: country!.code,
    };
    const reply = await this.once(() =>
      orTell(post<{ school_record: SchoolRecord }>("/api/school/create_school_record", params)),
    );
    if (reply) this.#take(reply.school_record);
  };
}

/**
 * Undefined if the browser's language leads to no supported country; one must then be picked
 * before the school can be created.
 */
function countryOfLanguage(): Place | undefined {
  const code = locationService.countryCodeForLanguageCode(navigator.language);
  return locationService.supportedCountries()?.find((country) => country.code === code);
}
