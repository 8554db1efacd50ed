/*
 * Renders the composer's office hours banner to static markup and checks whom it speaks of when
 * some teachers can no longer view the conversation. Flags and texts are shared setup, loaded once
 * before the cases run.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { beforeAll, expect, test } from "vitest";
import { flagStore } from "../../../core/flags/flag_store";
import { loadi18nNamespaces } from "../../../strings";
import { ComposerOfficeHoursBanner } from "./office_hours_banner";

beforeAll(async () => {
  // The cases match words of the translated texts, so these have to be loaded before anything is
  // rendered.
  await loadi18nNamespaces();
  flagStore.flags = {
    "teacher-office-hours-banner": true,
    "gc-indicate-users-cannot-view-conversation": true,
  };
});

/**
 * With no active days it is outside office hours at whatever moment the test runs, so the clock
 * needs no faking.
 */
const officeHours = { startTime: "00:00", endTime: "00:00", activeDays: [], timezone: "UTC" };
const edge = (displayName: string, canView: boolean) => ({
  personId: displayName,
  person: { id: displayName, displayName, officeHours },
  canView,
});

// Two teachers left give the text without names, one gives the text with a name, and none gives
// empty markup. The apostrophe is written as &#x27; because React escapes it.
test.each([
  ["both are off", { jonas: true, priya: true }, /some teachers/],
  ["one of them has left the conversation", { jonas: false, priya: true }, /Priya&#x27;s office hours/],
  ["both have left it", { jonas: false, priya: false }, /^$/],
])("nobody waits for teachers who can't read the message: %s", (_, { jonas, priya }, words) => {
  const edges = [edge("Jonas", jonas), edge("Priya", priya)];
  const conversation = { id: "conv.1", peopleConnection: { edges } };
  expect(renderToStaticMarkup(<ComposerOfficeHoursBanner conversation={conversation} />)).toMatch(words);
});
