// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from "vitest";
import { PageTitle } from "./document_title";
import { browserHistory, queryPreservingHistory } from "./history";
import { matchPath } from "./match_path";
import { goToBrevolinFromWebapp, goToMessagingFromWebapp } from "./navigation";
import { appendRouteComponent, getRouteSuffix } from "./routing_utils";

// One history object serves the whole file, so its address goes back to the root before each test.
// A replace swaps the entry on show and adds none.
beforeEach(() => browserHistory.replace("/"));

const address = () => window.location.href.replace(window.location.origin, "");

/**
 * The parameter fits only what begins with "conv". As it is optional and the pattern isn't exact,
 * "/c/x" still matches, just without a conversationId.
 */
const messaging = { path: "/c/:conversationId(conv[^/]*)?" };
/**
 * Strict keeps the slash at the end as a condition, so "/blog/abc" fails; without exact, more may
 * follow that slash.
 */
const blog = { path: "/blog/:path/", strict: true };
const district = { path: "/district/:districtId/settings/:settingGroupKey?" };
/**
 * Without its slash the stem is empty, so the expression accepts both "/" and "".
 */
const root = { path: "/", exact: true };
const journal = { path: "/class/:classId/:studentId?", exact: true };
/**
 * The starred part takes as little as it can, and the end may be a slash: "calendar/week/" gives
 * "calendar/week".
 */
const activities = { path: "/class/:classId/activities/:subpath*?", exact: true };
const signIn = { path: "/login/:continueUrl?", exact: true };

test.each([
  ["/c", messaging, {}],
  ["/c/", messaging, {}],
  ["/c/x", messaging, {}],
  ["/c/conv.123/info", messaging, { conversationId: "conv.123" }],
  ["/cat", messaging, null],
  ["/blog/abc", blog, null],
  ["/blog/abc/", blog, { path: "abc" }],
  ["/blog/room%2012/post", blog, { path: "room 12" }],
  ["/blog/100%/", blog, { path: "100%" }],
  ["/district/district.1/settings", district, { districtId: "district.1" }],
  [
    "/district/district.1/settings/messaging",
    district,
    { districtId: "district.1", settingGroupKey: "messaging" },
  ],
  ["/", root, {}],
  ["", root, {}],
  ["/other", root, null],
  ["/class/7/", journal, { classId: "7" }],
  ["/class/7/a/b", journal, null],
  ["/class/7/activities/calendar/week/", activities, { classId: "7", subpath: "calendar/week" }],
  ["/class/7/activities", activities, { classId: "7" }],
  // An encoded slash stays within its parameter.
  ["/login/%2Fclass%2F7", signIn, { continueUrl: "/class/7" }],
  ["/Login", signIn, null],
])("%s against %o", (pathname, pattern, params) => {
  // No match becomes null, which keeps it apart from {}, a match without parameters. The strict
  // comparison would also notice an absent parameter that had an entry with undefined.
  expect(matchPath(pathname, pattern)?.params ?? null).toStrictEqual(params);
});

test("whoever goes on after a way back hasn't come back", async () => {
  browserHistory.push("/a");
  browserHistory.push("/b");
  // The browser steps back only after this call has returned, and the flag changes with the
  // popstate event, hence the waiting.
  window.history.back();
  await vi.waitFor(() => expect(browserHistory.isBack).toBe(true));
  browserHistory.push("/b");
  expect(browserHistory.isBack).toBe(false);
});

test("the chosen class stays in the address until another is chosen", () => {
  browserHistory.push("/?x=1");
  browserHistory.replace({ pathname: "/", search: "class=7&x=1", hash: "#/home" });
  // Of the old query only class=7 comes along; x=1 and the hash are dropped.
  queryPreservingHistory.push("/c/conv.1");
  expect(address()).toBe("/c/conv.1?class=7");
  // The destination's own parameters are set after the carried one, so 9 replaces 7.
  queryPreservingHistory.replace({ pathname: "/", search: "?class=9" });
  expect(address()).toBe("/?class=9");
  // An empty class counts as none, and the next push carries nothing.
  browserHistory.replace({ pathname: "/", search: "class=" });
  queryPreservingHistory.push("/c");
  expect(address()).toBe("/c");
});

test("listeners hear of every change, and no path leads to another host", () => {
  const heard = vi.fn<() => void>();
  const stop = browserHistory.listen(heard);
  // The leading slashes shrink to one, which makes this the path "/elsewhere.test/x" on the same
  // host.
  browserHistory.push("//elsewhere.test/x");
  stop();
  browserHistory.push("/y");
  expect(heard).toHaveBeenCalledOnce();
  expect(address()).toBe("/y");
  // This goes past browserHistory, whose location stays "/y" until the replace before the next
  // test reads the address anew.
  window.history.replaceState(null, "", "/");
});

test("console screens lead to the shell's, which remember the way back", () => {
  // The url wins over the path, and of it only the pathname is used: host and query are gone.
  goToBrevolinFromWebapp({ path: "/x", url: "https://elsewhere.test/c/conv.1?a=b" });
  expect(address()).toBe("/c/conv.1");
  // The path defaults to an empty one, which leaves "/c/". The query holds webappref as well, so
  // the next line compares the pathname alone.
  goToMessagingFromWebapp({ searchParams: { webappref: "http://localhost/#/home" } });
  expect(window.location.pathname).toBe("/c/");
  expect(sessionStorage.getItem("webappReferrer")).toBe("http://localhost/#/home");
  expect(() => goToBrevolinFromWebapp({})).toThrow("Must provide either `path` or `url`");
});

test("route suffixes come and go", () => {
  expect(appendRouteComponent("/c/conv.1//", "info")).toBe("/c/conv.1/info");
  expect(getRouteSuffix("/c/info/x", "/info")).toBe("/x");
  expect(getRouteSuffix("/c/info/x", "/info", true)).toBe("/info/x");
  // A marker at the very beginning counts as not found.
  expect(getRouteSuffix("/info/x", "/info")).toBeUndefined();
});

test("a closed dialog gives the title back to its screen", () => {
  const screen = new PageTitle();
  const dialog = new PageTitle();
  screen.show("Messages");
  dialog.show("New message");
  // The screen lies below the dialog, so its new title shows only once the dialog has closed.
  screen.show("(1) Messages");
  expect(document.title).toBe("New message - Kivora");
  dialog.close();
  expect(document.title).toBe("(1) Messages - Kivora");
  // A title that already ends with the suffix doesn't get it twice.
  screen.show("Take Photo - Kivora");
  expect(document.title).toBe("Take Photo - Kivora");
  screen.close();
  expect(document.title).toBe("Kivora");
});
