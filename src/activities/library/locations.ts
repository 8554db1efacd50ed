import { observableRef } from "mobx";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { writeSearch, type SearchParams } from "../../console/router/search";
import { accountStore } from "../../core/account/account_store";
import type { RecordList } from "../../core/records/account";
import {
  LIBRARY_TABS,
  type LibraryInfo,
  type LibraryTab,
  type LibraryTabId,
} from "../../core/records/activity";
import { clearWithUser } from "../../core/store/user_data";

// The library has two addresses at once: that of the console, which people share and go back to, and that of the page
// in the frame. Neither side's old links may break, so both keep their own words for the same things.

const PAGES = "pages/activity_library/";
const LIBRARY = "/activities/library";

class LibraryLocations {
  /** The last description of the library that any screen received. */
  @observableRef accessor info: LibraryInfo | undefined;

  constructor() {
    const clear = () => (this.info = undefined);
    clearWithUser({ clearUserData: clear, clearRoleData: clear });
  }

  keepInfo(info: LibraryInfo): void {
    this.info = info;
  }

  getTab(
    tabId: string | undefined,
    tabs: RecordList<LibraryTab> | undefined = this.info?.tabs,
  ): LibraryTab | undefined {
    return tabs?.objects.find(({ id }) => id === tabId);
  }

  /** The console's address for a page of the library. */
  libraryPathToAppPath(pagePath: string): string {
    const steps: [string | RegExp, string | ((rest: string) => string)][] = [
      ["?", "&"],
      [`/${PAGES}`, `${LIBRARY}?`],
      ["collection/", "collection="],
      [
        /kivora\/product\/.*/,
        (rest) => `product=${rest.slice("kivora/product/".length).replace("/", "%2F")}`,
      ],
      ["kivora/most_popular_lessons", "most_popular_lessons"],
      ["kivora/activity/", "premium_activity="],
      ["subject=Technology", "subject=ComputerScience"],
      ["profile/", "profile="],
      ["subject&", "community&"],
    ];
    let path = pagePath;
    for (const [from, to] of steps) path = path.replace(from, to as string);
    for (const name of ["subject", "query"]) {
      // A blank is written as a plus, and a plus therefore as its own code.
      path = changeValue(path, name, (value) => value.replace(/%2B/g, "%252B").replace(/%20| |\+/g, "%2B"));
    }
    return path;
  }

  /** The page of the library for an address of the console. */
  appPathToLibraryPath(appPath: string): string {
    if (appPath.includes("classId") && appPath.includes("default_grade")) return this.#communityPage;
    const steps: [string | RegExp, string][] = [
      ["&", "?"],
      [/\/activities\/library\??/, PAGES],
      ["collection=", "collection/"],
      ["product=", "kivora/product/"],
      ["most_popular_lessons", "kivora/most_popular_lessons"],
      ["subject=ComputerScience", "subject=Technology"],
      ["premium_activity=", "kivora/activity/"],
      ["profile=", "profile/"],
    ];
    let path = appPath;
    for (const [from, to] of steps) path = path.replace(from, to);
    for (const name of ["subject", "query"]) {
      path = changeValue(path, name, (value) => value.replace(/%2B|%20/g, " ").replace(/%252B/g, "%2B"));
    }
    return path === PAGES ? this.#communityPage : path;
  }

  /** With the grade that the person's class has. */
  get #communityPage(): string {
    const tab = this.getTab(LIBRARY_TABS.community);
    const grade = tab?.initial_grade_level;
    return `${PAGES}community${tab ? `?grade_level${grade ? `=${grade}` : ""}` : ""}`;
  }

  /** The tab to which the console's address belongs. */
  getCurrentTabId(search: SearchParams = router.location.search): LibraryTabId {
    const { community, my_library, school, kivora, my_profile } = LIBRARY_TABS;
    const has = (...names: string[]) => names.some((name) => search[name]);
    if (has("community")) return community;
    if (has("my_library", "my_activities", "my_activities_with_no_collection")) return my_library;
    if (has("school", "school_activities", "district")) return school;
    if (has("kivora", "product", "most_popular_lessons")) return kivora;
    if (has("premium_activity")) return search.tab === "school" ? kivora : my_library;
    if (has("profile"))
      return String(search.profile).slice(4) === accountStore.personId ? my_profile : community;
    return has("collection") && !has("audience") ? my_library : community;
  }

  /** The page with which the frame begins. */
  firstPage(info: LibraryInfo, addedPromptId?: string): string {
    const { search } = router.location;
    const tab = this.getTab(info.initial_tab_id);
    const currentTab = this.getTab(this.getCurrentTabId(search));
    let path = tab?.page_path ?? `${PAGES}community`;
    const names = Object.keys(search);
    const isNamed = names.some((name) => NAMES_PAGE.test(name));
    if (search.default_grade && !isNamed && currentTab?.id === LIBRARY_TABS.community) {
      if (tab?.initial_grade_level) path = withParameter(path, "grade_level", tab.initial_grade_level);
    } else if (isNamed) {
      const { recently_added_prompt_id: _, ...rest } = search;
      path = this.appPathToLibraryPath(appPathOf(rest));
    } else if (names.length && !search.classId && !search.default_grade) {
      path = this.appPathToLibraryPath(appPathOf(search));
    }
    if (addedPromptId) path = withParameter(path, "recently_added_prompt_id", addedPromptId);
    const isOnlyKivora = names.length === 1 && search.kivora === true;
    if (isOnlyKivora && currentTab?.initial_grade_level) {
      path = withParameter(path, "grade_level", currentTab.initial_grade_level);
    }
    return path;
  }

  goToTab(tabId: string, gradeLevel?: string, schoolOrDistrict?: string): void {
    const searches: Partial<Record<string, Parameters<typeof router.location.setSearch>[0]>> = {
      [LIBRARY_TABS.community]: { community: true, grade_level: gradeLevel },
      [LIBRARY_TABS.school]: { school: true, grade_level: gradeLevel, school_or_district: schoolOrDistrict },
      [LIBRARY_TABS.my_library]: { my_library: true },
      [LIBRARY_TABS.kivora]: { kivora: true, grade_level: gradeLevel },
    };
    const search = searches[tabId];
    if (search) router.location.setSearch(search);
  }

  goToTabWithDefaultGrade(tabId: string): void {
    this.goToTab(tabId, this.getTab(tabId)?.initial_grade_level);
  }

  /** Opens the library anew at this place. */
  open(search: Parameters<typeof router.location.setSearch>[0]): void {
    navService.goToPath(LIBRARY).setSearch(search);
  }
}

const NAMES_PAGE = /collection|profile|my_library|my_activities|kivora|product|premium_activity/;

/** As the console writes the address of the library. */
export function appPathOf(search: SearchParams): string {
  return LIBRARY + writeSearch(search);
}

function withParameter(path: string, name: string, value: string): string {
  return `${path}${path.includes("?") ? "&" : "?"}${name}=${value}`;
}

/** The value of the first parameter of that name. */
function changeValue(path: string, name: string, change: (value: string) => string): string {
  return path.replace(
    new RegExp(`([?&]${name}=)([^&]*)`),
    (_, start: string, value: string) => start + change(value),
  );
}

export const libraryLocations = new LibraryLocations();
