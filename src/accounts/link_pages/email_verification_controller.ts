/*
 * Leads somebody from the link in the mail to a verified account. The page number in the address
 * decides what starts: without one the mail's token is posted and the reply picks the next page,
 * the school search loads suggestions, and the last page sets a guard against going back. A chosen
 * school, an added one and a job outside of schools all end in the same request, which sends the
 * token again. Its reply leads to the last page, or back to the start if a sign-in is needed
 * first.
 */
import { observable, observableRef, runInAction } from "mobx";
import { locationService } from "../../console/data/location_service";
import type { LocatedSchool } from "../../console/data/school_directory";
import { schoolDirectory } from "../../console/data/school_directory";
import type { Place } from "../../console/elements/place_picker";
import { navService } from "../../console/navigation/nav_service";
import type { ConsoleLocation } from "../../console/router/console_location";
import { router } from "../../console/router/console_router";
import { writeSearch } from "../../console/router/search";
import { post } from "../../core/api/request";
import { Loaded } from "../../core/store/loaded";
import { choose, tell } from "../../design/dialogs/ask";
import { LinkedPage } from "../shared/linked_page";

/** They stand in the address, so that the browser's way back leads from one to the last. */
const PAGES = { schoolSearch: "0", newSchool: "1", notAtSchool: "2", verified: "3" } as const;
type VerificationPage = keyof typeof PAGES;

const AMBASSADOR_APPLICATION = "/ambassadors/apply/application/application-part1";

interface Confirmation {
  /** Nothing is left to ask. */
  account_verification_completed: boolean;
  /** Who reads the mail may not have made the account. */
  needs_sign_in: boolean;
  test_account: boolean;
}

/** The owner of a new account confirms its address, and a teacher says at which school they work. */
export class EmailVerificationController extends LinkedPage {
  readonly ambassadorEmailVerification = Boolean(this.route.params.ambassador_redirect_after_verification);
  /** None yet when somebody comes from the mail. */
  readonly page = (Object.keys(PAGES) as VerificationPage[]).find(
    (name) => PAGES[name] === this.route.params.page,
  );

  /**
   * Serves two forms: `name` and `city` belong to a new school, `jobRole` and `orgName` to
   * somebody who works elsewhere.
   */
  readonly enteredData = observable({ name: "", city: "", jobRole: "", orgName: "" });
  @observableRef accessor #country: Place | null = null;
  @observableRef accessor region: Place | null = null;
  @observable accessor searchName = "";
  @observableRef accessor schoolSuggestions: readonly LocatedSchool[] = [];
  /** The best first. Null before a search. */
  @observableRef accessor schoolsByRank: readonly LocatedSchool[] | null = null;
  /** What the mail's link leads to first. */
  readonly confirmation = this.page ? undefined : new Loaded(() => this.#verifyEmail());
  /**
   * Set by `leave` alone, and read by the guard of the last page.
   */
  #mayLeave = false;

  override start(): void {
    locationService.updateLocationData();
    // The guard is set right here; what goes to `onLeave` is the function that setting it
    // returned.
    if (this.page === "schoolSearch") void this.#loadSuggestions();
    else if (this.page === "verified") this.onLeave(this.#keepHere());
  }

  get #token(): string | undefined {
    return this.route.params.verification_token;
  }

  /** Most likely one's own, until another is chosen. */
  get country(): Place | null {
    // The guess counts only with both a code and a name; otherwise the country stays null and the
    // forms ask for it. A chosen country wins over the guess.
    const code = schoolDirectory.likelyCountry();
    const name = locationService.countryNameForCountryCode(code);
    return this.#country ?? (code && name ? { code, name } : null);
  }

  chooseCountry = (country: Place): void => {
    // The region belongs to the country before, so it has to go, or a new school could be sent
    // with a region of another country. One action keeps observers from seeing the new country
    // beside the old region.
    runInAction(() => {
      this.#country = country;
      this.region = null;
    });
  };

  chooseRegion = (region: Place): void => {
    this.region = region;
  };

  enter(changes: Partial<typeof this.enteredData>): void {
    // Merges, so that each field can pass just its own change: `{ city: "Oslo" }` leaves the name
    // as it is.
    runInAction(() => Object.assign(this.enteredData, changes));
  }

  /**
   * Returns the location, so that a caller can still turn the step into a replacement, as the
   * confirmation does.
   */
  goTo = (page: VerificationPage): ConsoleLocation => router.location.setSearchParam("page", PAGES[page]);

  /** Leads back here with the owner of the address. Whoever else is signed in there, perhaps a whole class, stays so. */
  signIn = (): void => {
    // The sign-in is offered while the address has no page number, so coming back to it runs the
    // confirmation again, then with the owner signed in.
    const { path, search } = router.location;
    void navService.goToAddAccount(path + writeSearch(search));
  };

  async #verifyEmail(): Promise<Confirmation> {
    const reply = await post<Confirmation>("/api/person/verify_email", { token: this.#token });
    const { account_verification_completed, needs_sign_in, test_account } = reply;
    // Without a move the address stays, and the screen can offer the sign-in that the reply asks
    // for.
    if (this.signal.aborted || needs_sign_in) return reply;
    // A test account goes to the school search even if its verification is complete.
    const isComplete = account_verification_completed && !test_account;
    // Replaces the entry of the mail's link, so that the way back doesn't post the token once
    // more.
    this.goTo(isComplete ? "verified" : "schoolSearch").replace();
    return reply;
  }

  /* The school */

  async #loadSuggestions(): Promise<void> {
    // Without them one still can search.
    const schools = await schoolDirectory.loadSchoolSuggestions(this.#token).catch(() => []);
    this.schoolSuggestions = schools;
  }

  search = async (): Promise<void> => {
    const name = this.searchName.trim();
    if (!name) {
      void tell({ title: "Enter School Name", message: "Please enter your school name to search" });
      return;
    }
    // Drops the earlier results, so that they don't stand below a new name if this search fails.
    this.schoolsByRank = null;
    const schools = await this.ask(() => schoolDirectory.searchForSchools(name));
    // An empty array is truthy and is kept: it means that nothing was found. Without a result the
    // value stays null, and the suggestions show again.
    if (schools) this.schoolsByRank = schools;
  };

  chooseSchool = ({ name, school_record_id }: LocatedSchool): void => {
    if (school_record_id) void this.#confirmSchool(name, { school_record_id });
    else this.#askForMore();
  };

  addSchool = (): void => {
    const { country, region } = this;
    // Trimming comes before the check, so a name of mere spaces turns into "" and counts as
    // missing. Region and country send their code, or their name where there is no code. The
    // country may be the guessed one.
    const { name, city } = this.enteredData;
    const params = {
      school_name: name.trim(),
      city: city.trim(),
      state_province: region?.code || region?.name,
      country: country?.code || country?.name,
    };
    if (Object.values(params).every(Boolean)) void this.#confirmSchool(params.school_name, params);
    else this.#askForMore();
  };

  finish = (): void => {
    const { jobRole, orgName } = this.enteredData;
    // Only a country code will do here; a name is no substitute, unlike for a new school.
    const params = {
      user_role: jobRole.trim(),
      user_custom_record: orgName.trim(),
      country: this.country?.code,
    };
    if (Object.values(params).every(Boolean))
      void this.#verifyAccount({ ...params, verification_type: "custom" });
    else this.#askForMore();
  };

  #askForMore(): void {
    void tell({
      message: "Please fill in all required information.  Country must be selected from dropdown.",
    });
  }

  async #confirmSchool(name: string, params: object): Promise<void> {
    const answer = await choose(
      { title: "Confirm School", message: `Is this your school: ${name}` },
      { no: { text: "NO", tone: "CANCEL" }, yes: { text: "YES", tone: "SUCCESS" } },
    );
    // Whatever isn't a "yes" leaves everything as it was, and the person can choose again.
    if (answer === "yes") await this.#verifyAccount({ ...params, verification_type: "school" });
  }

  async #verifyAccount(params: object): Promise<void> {
    const reply = await this.ask(() =>
      post<Pick<Confirmation, "needs_sign_in">>("/api/person/verify_account", {
        ...params,
        token: this.#token,
      }),
    );
    if (!reply || this.signal.aborted) return;
    // Without a page number the flow starts over at the confirmation, where the sign-in is
    // offered.
    if (reply.needs_sign_in) router.location.setSearchParam("page", null);
    else this.goTo("verified");
  }

  /* The end */

  /** The pages before have nothing left to do, so nobody goes back to them. */
  #keepHere(): () => void {
    // The path is noted when the guard is set. From then on it lets through only this path with
    // page "3", so a step back to page "0" is refused until `leave` opens the way.
    const shown = router.location.path;
    return router.location.addLeaveGuard(
      ({ path, search }) => this.#mayLeave || (path === shown && search.page === PAGES.verified),
    );
  }

  leave = (): void => {
    // Has to come before the navigation, which the guard would otherwise refuse.
    this.#mayLeave = true;
    const { ambassador_code: ambassadorCode } = this.route.params;
    if (this.ambassadorEmailVerification) {
      navService.goToPath(AMBASSADOR_APPLICATION, false, { ambassadorCode });
    } else {
      navService.goToPath("/login", true);
    }
  };
}
