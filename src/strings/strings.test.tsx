// @vitest-environment jsdom
import { autorun } from "mobx";
import { renderToStaticMarkup } from "react-dom/server";
import { beforeAll, expect, test, vi } from "vitest";
import {
  dayjs,
  directionOf,
  findText,
  initI18next,
  loadi18nNamespaces,
  localized,
  setUseDeviceLanguage,
  setUserLanguage,
  StringTrans,
  t,
  today,
  Trans,
} from "./index";
import { setDayjsLocale } from "./dates";
import { getLanguageName } from "./language_names";
import { toPseudo } from "./pseudo_localization";
import { textDirection } from "./texts";

// Several tests read tables that don't come with the first script, such as `messaging` and
// `countries`.
beforeAll(loadi18nNamespaces);

test("looks in the table, then in the common one, and says when there is nothing", () => {
  expect(findText("messaging:send")).toBe("Send");
  expect(findText("messaging:doneButtonTitle")).toBe("Done");
  expect(findText("nativeError:auth.unheardOf.title")).toBeUndefined();
  expect(findText("countries:CZ")).toBe("Czech Republic");
});

test("chooses the form by the count", () => {
  const people = ["Ann", "Ben", "Cy"];
  // The names are cut to the count, so that both agree: 3 passes all of them, 0 an empty list.
  const forms = (count: number) => [
    t("common:itemWithCount", { count }),
    t("navSummary:summarySubtitle.teacher", { count }),
    t("journalFeed:feedItemLabel.post", { count, people: people.slice(0, count) }),
  ];
  expect(forms(0)).toEqual(["0 posts", "Teacher", "Kivora Post"]);
  expect(forms(1)).toEqual(["1 post", "Teacher - 1 Class", "Ann's Post"]);
  expect(forms(3)).toEqual(["3 posts", "Teacher - 3 Classes", "Ann, Ben, and Cy's Post"]);
  expect(t("messaging:sendToPersonAndGroup", { personCount: 1, groupCount: 2 })).toBe(
    "Send to 1 person and 2 groups...",
  );
});

test("shortens long lists and shows durations", () => {
  const list = ["a", "b", "c", "d", "e"];
  expect(t("common:truncatedList", { list, max: 5 })).toBe("a, b, c, d, and e");
  // The last place goes to the rest: three names stay, and 5 - 4 + 1 = 2 are counted as more.
  expect(t("common:truncatedList", { list, max: 4 })).toBe("a, b, c, and 2 more");
  // 75,000 milliseconds are 75 seconds, hence 1:15. The minutes don't roll over into hours, so a
  // whole hour reads 60:00.
  expect(t("audioRecorder:elapsedTime", { elapsed: 75_000, total: 3_600_000 })).toBe("1:15 / 60:00");
});

test("leaves out a date that isn't known, and reports a forgotten value", () => {
  // What counts is whether the name was passed: `date` as undefined leaves its place empty, while
  // values without any `date` throw.
  expect(t("loginCode:expires", { date: undefined })).toBe("Expires ");
  expect(() => t("loginCode:expires", { day: 1 })).toThrow('No value "date"');
});

test("a name that is read from the right leaves the sentence around it alone", () => {
  // The two invisible characters isolate the name, so that its direction can't reorder the English
  // words beside it. In a list, the Arabic name is isolated by itself and Ben stays bare.
  expect(t("accountSwitcher:switchingTo", { name: "رنا" })).toBe("Switching to \u2068رنا\u2069");
  const list = ["رنا", "Ben"];
  expect(t("common:truncatedList", { list, max: 4 })).toBe("\u2068رنا\u2069 and Ben");
});

// Digits and signs have no direction of their own: "1. אני" is judged by its Hebrew letters, and
// "2 + 2", which has no letters, counts as left to right.
test.each([
  ["رنا and Ben", "rtl"],
  ["1. אני", "rtl"],
  ["Ben, رنا", "ltr"],
  ["2 + 2", "ltr"],
])("%s runs in the direction of its first letter", (text, direction) => {
  expect(directionOf(text)).toBe(direction);
});

test("never runs what people have typed", () => {
  // The name holds what a text could act on: tags, a nested text and a placeholder. `Trans` hides
  // each "<" of the values before they are put in, so only the tags of the text itself become
  // elements.
  const name = "<0>$t(common:or) {{name}} <1/>";
  expect(t("accountSwitcher:switchingTo", { name })).toBe(`Switching to ${name}`);
  expect(
    renderToStaticMarkup(
      <Trans
        i18nKey="messaging:messageSnippet"
        values={{ senderName: name, message: "hi" }}
        components={{ 0: <b />, 1: <i /> }}
      />,
    ),
  ).toBe("<b>&lt;0&gt;$t(common:or) {{name}} &lt;1/&gt;:</b> hi");
});

test("puts elements in place of numbered tags", () => {
  const draw = (localizationKey: Parameters<typeof StringTrans>[0]["localizationKey"]) =>
    renderToStaticMarkup(<StringTrans localizationKey={localizationKey} />);
  expect(
    draw({
      i18nKey: "messaging:beginningOfAnnouncementOnlyYouWillSeeReplies",
      components: { 0: <br />, 1: <b /> },
    }),
  ).toBe("Only you will see replies.<br/>Remember to always <b>be kind &amp; appropriate.</b>");
  // Empty `defaults` still count as given, because `withTags` compares them with undefined. The
  // missing key then draws nothing.
  expect(draw({ i18nKey: "common:errors.Unheard.submessage", defaults: "" })).toBe("");
  expect(draw("Spelling test")).toBe("Spelling test");
  // Without elements, the tag that holds no words becomes a line break, and the pair around the
  // last words is dropped.
  expect(localized({ i18nKey: "messaging:beginningOfAnnouncementOnlyYouWillSeeReplies" })).toBe(
    "Only you will see replies.\nRemember to always be kind & appropriate.",
  );
});

/** All forms of a date that a language may change. */
const forms = () =>
  `${dayjs("2024-03-05T15:04").format("L, LL, LT; MMM D, YYYY; MMMM DD")}; ${dayjs("2024-03-05").startOf("week").format("ddd")}`;
/**
 * The last part shows the first weekday: 5 March 2024 is a Tuesday, so its week begins on Sunday
 * the 3rd here, but on Monday the 4th or Saturday the 2nd elsewhere.
 */
const AMERICAN = "03/05/2024, March 5, 2024, 3:04 PM; Mar 5, 2024; March 05; Sun";

// Codes are looked up in lower case with hyphens, so `de_AT` becomes `de-at`. English of a region
// without a record takes the British forms, and `xx`, which is found nowhere, brings the American
// ones back.
test.each([
  ["en-US", AMERICAN],
  ["en-GB", "05/03/2024, 5 March 2024, 15:04; 5 Mar 2024; 05 March; Mon"],
  ["en-KE", "05/03/2024, 5 March 2024, 15:04; 5 Mar 2024; 05 March; Mon"],
  ["en-SG", "05/03/2024, 5 March 2024, 15:04; 5 Mar 2024; 05 March; Mon"],
  ["de_AT", "05.03.2024, 5. March 2024, 15:04; 5 Mar 2024; 05 March; Mon"],
  // Their own words around the month make way.
  ["es", "05/03/2024, 5 March 2024, 15:04; 5 Mar 2024; 05 March; Mon"],
  ["eu", "2024-03-05, 5 March 2024, 15:04; 5 Mar 2024; 05 March; Mon"],
  ["ar", "5/3/2024, 5 March 2024, 15:04; 5 Mar 2024; 05 March; Sat"],
  ["xx", AMERICAN],
])("dates follow %s", async (language, expected) => {
  await setDayjsLocale(language);
  expect(forms()).toBe(expected);
});

test("a quick change of language leaves no trace, and signing out restores the device's dates", async () => {
  initI18next({ deviceLanguage: "en-US" });
  const drawn: string[] = [];
  const stop = autorun(() => drawn.push(t("dates:mediumDate", { date: "2024-03-05" })));
  setUserLanguage("ja");
  // This comes before the Japanese forms can be applied: `setDayjsLocale` compares its language
  // with `current` after the wait and drops forms that are out of date.
  setUserLanguage("fr-CA");
  await expect.poll(() => drawn.at(-1)).toBe("5 March 2024");
  // Plain "en" stands for the device's language, here the en-US passed to `initI18next`.
  setUserLanguage("en");
  await expect.poll(() => drawn.at(-1)).toBe("March 5, 2024");
  setUserLanguage("fr-CA");
  setUseDeviceLanguage();
  // No change is expected, so there is nothing to poll for. The pause gives the forms of the
  // abandoned language time to arrive and do harm.
  await new Promise((done) => setTimeout(done, 20));
  stop();
  expect(drawn).not.toContain("2024年3月5日");
  expect(forms()).toBe(AMERICAN);
});

test("what names a day follows it in a tab that is left open over night", () => {
  // Months count from 0, so this is 31 March, ten minutes before midnight; fifteen minutes later
  // both day and month have changed.
  vi.useFakeTimers({ now: new Date(2026, 2, 31, 23, 50) });
  const drawn: string[] = [];
  const stop = autorun(() => drawn.push(today().format("YYYY-MM-DD")));
  vi.advanceTimersByTime(15 * 60_000);
  stop();
  expect(drawn).toEqual(["2026-03-31", "2026-04-01"]);
  // Once the last observer has stopped, no timer may be left running.
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

test("the page reads in the direction of its texts", () => {
  // This changes the form of dates only. The texts stay English, and the page keeps their
  // direction.
  setUserLanguage("ar");
  expect(textDirection()).toBe("ltr");
  expect(textDirection("ar")).toBe("rtl");
});

// Codes must match exactly, including their capitals. "constructor" is a property that plain
// objects inherit, and it must not pass for a language.
test("names languages of captions", () => {
  expect(["zh-Hans", "zh-hans", "bh", "pt-BR", "constructor"].map(getLanguageName)).toEqual([
    "Chinese (Simplified)",
    undefined,
    "Bihari",
    undefined,
    undefined,
  ]);
});

// Only "Hi" lies outside the markup: its H gets an accent, and its vowel is also doubled by the
// multiplier of 2. The nested text is skipped up to its closing bracket, which keeps its key and
// the name of its value intact.
test("pseudo-localisation changes words, not markup", () => {
  expect(toPseudo('Hi <1>{{name # list}}</1> $t(person, {"count": {{n}} })', 2)).toBe(
    'Ĥíí <1>{{name # list}}</1> $t(person, {"count": {{n}} })',
  );
});
