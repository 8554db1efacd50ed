/*
 * Checks that the footer offers bulk archiving with no folder in the address, and nothing inside a
 * folder.
 */
import { expect, test, vi } from "vitest";
import { startTestConsole } from "../../console/test_console";
import { loadi18nNamespaces } from "../../strings";
import { activitiesPath } from "./activity_sections";

const CLASS = "/activities/class/:classId";
// Has to finish before the imports below, which is why those are dynamic.
await startTestConsole(["/", CLASS, `${CLASS}/folder/:folderId`]);
await loadi18nNamespaces();
const { router } = await import("../../console/router/console_router");
const { accountStore } = await import("../../core/account/account_store");
const { flagStore } = await import("../../core/flags/flag_store");
const { ActivityFilters } = await import("./activity_filters");

test("only where all activities are listed can a teacher archive all until a day", async () => {
  vi.spyOn(accountStore, "isInstructor").mockReturnValue(true);
  vi.spyOn(flagStore, "isOn").mockReturnValue(true);
  const offeredIn = async (folderId?: string) => {
    router.location.setPath(activitiesPath("class.1", undefined, folderId));
    // The router follows the new path with a delay, so the filters are made only once its params
    // match. Spreading an undefined folderId adds no key.
    await vi.waitFor(() =>
      expect(router.current?.params).toEqual({ classId: "class.1", ...(folderId && { folderId }) }),
    );
    return new ActivityFilters(vi.fn<() => void>(), vi.fn<() => void>()).footerButtons.length;
  };
  // The two run in turn, as they share one router.
  expect([await offeredIn(), await offeredIn("tag.1")]).toEqual([1, 0]);
});
