/*
 * Checks how libraryLocations translates between the console's addresses and the library's page
 * paths, and which tab an address belongs to. The tests share one singleton, filled once with two
 * tabs before they run.
 */
import { expect, test } from "vitest";
import { LIBRARY_TABS, type LibraryInfo } from "../../core/records/activity";
import { startTestConsole } from "../../console/test_console";

// The console must be started before locations is loaded, since that module creates its singleton
// on import. Static imports would be evaluated ahead of this line, hence the dynamic ones below.
await startTestConsole();
const { appPathOf, libraryLocations } = await import("./locations");
const { readSearch } = await import("../../console/router/search");

const tab = (id: string, page: string, initial_grade_level?: string) => ({
  id,
  display_name: id,
  mobile_display_name: id,
  page_path: `pages/activity_library/${page}`,
  initial_grade_level,
});
// Only the community tab has a grade, "2", which the default page further down relies on.
libraryLocations.keepInfo({
  tabs: {
    objects: [tab(LIBRARY_TABS.community, "community", "2"), tab(LIBRARY_TABS.my_library, "my_library")],
  },
} as LibraryInfo);

test.each([
  [
    "/pages/activity_library/profile/pub.42?grade_level=K",
    "/activities/library?profile=pub.42&grade_level=K",
  ],
  ["/pages/activity_library/collection/abc", "/activities/library?collection=abc"],
  ["/pages/activity_library/kivora/activity/prompt.1", "/activities/library?premium_activity=prompt.1"],
  [
    "/pages/activity_library/community?subject=Art and Music",
    "/activities/library?community&subject=Art%2Band%2BMusic",
  ],
  [
    "/pages/activity_library/community?subject=Technology",
    "/activities/library?community&subject=ComputerScience",
  ],
])("%s stands in the address as %s", (page, address) => {
  expect(libraryLocations.libraryPathToAppPath(page)).toBe(address);
  // appPathToLibraryPath returns a path without a leading slash, so one is added before comparing.
  expect(`/${libraryLocations.appPathToLibraryPath(address)}`).toBe(page);
});

test.each(["100% fun", "sun & moon #2", "C++ = 1?"])("a search for “%s” comes back whole", (words) => {
  const page = `/pages/activity_library/community?${new URLSearchParams({ query: words })}`;
  // The address has a single question mark, because one inside the words is encoded as %3F. Index
  // 1 is therefore the whole search.
  const search = readSearch(libraryLocations.libraryPathToAppPath(page).split("?")[1]!);
  const back = new URL(`https://kivora.test/${libraryLocations.appPathToLibraryPath(appPathOf(search))}`);
  expect(back.pathname).toBe("/pages/activity_library/community");
  expect(back.searchParams.get("query")).toBe(words);
});

test("an address that names nothing opens the community, in the grade of the class", () => {
  const page = "pages/activity_library/community?grade_level=2";
  // The first address reduces to the bare library path, the second returns early for having both
  // classId and default_grade; both end at the community page.
  for (const address of ["/activities/library", "/activities/library?classId=class.1&default_grade"]) {
    expect(libraryLocations.appPathToLibraryPath(address)).toBe(page);
  }
});

test.each([
  ["my_activities", LIBRARY_TABS.my_library],
  ["collection=abc", LIBRARY_TABS.my_library],
  ["collection=abc&audience=org", LIBRARY_TABS.community],
  ["premium_activity=1&tab=school", LIBRARY_TABS.kivora],
  ["profile=pub.somebody", LIBRARY_TABS.community],
  ["promptId=9", LIBRARY_TABS.community],
])("%s belongs to the tab %s", (search, tabId) => {
  // The same name can lead to different tabs: a collection counts as the person's own unless
  // audience is present.
  expect(libraryLocations.getCurrentTabId(readSearch(search))).toBe(tabId);
});
