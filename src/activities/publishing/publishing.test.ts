/*
 * Checks two promises of the publishing dialog's model: a withdrawn activity can be shared again
 * without choosing the only school anew, and changed choices are lost only after a question. The
 * model runs without a screen; the requests are spied on and the dialogs get their answers from a
 * queue.
 */
import { expect, test, vi } from "vitest";
import type { Activity, LibraryInfo } from "../../core/records/activity";
import { startTestConsole } from "../../console/test_console";
import { alerts, answers } from "../../design/dialogs/test_alerts";
import { loadi18nNamespaces } from "../../strings";

await startTestConsole();
await loadi18nNamespaces();
vi.mock("../library_requests", { spy: true });
const requests = vi.mocked(await import("../library_requests"));
const { Publishing } = await import("./publishing");

test("an activity that was withdrawn can go back to the one school that there is", async () => {
  requests.getActivityLibraryInfo.mockResolvedValue({
    subjects: { objects: [] },
    orgs_and_districts: {
      orgs: { objects: [{ object_id: "org.1", display_name: "Willowbrook" }] },
      // Its library is off.
      districts: { objects: [{ object_id: "district.1", display_name: "Green Valley" }] },
    },
  } as unknown as LibraryInfo);
  // With no audience the activity counts as not shared, so the choice falls back to the only
  // school listed.
  const withdrawn: Activity = { prompt_id: "prompt.sea", library_audiences: { objects: [] } };
  const published = {
    ...withdrawn,
    library_audiences: { objects: ["org"] },
    orgs_shared_with: ["org.1"],
  } as Activity;
  requests.removeActivityFromOrg.mockResolvedValue(withdrawn);
  requests.changeActivity.mockResolvedValue(published);

  // This test never closes the dialog, so an empty object will do for it.
  const publishing = new Publishing({} as never, { activity: published, place: "schools" });
  // Loading fills the choice from the activity; before that it is empty and the deed would have no
  // school.
  await publishing.info.ensure();
  answers.push("ok");
  // The same call does two things: shared and unchanged, the activity is removed; after that the
  // deed has become "Share" and sends org.1.
  await publishing.deed.run();
  await publishing.deed.run();
  expect(requests.changeActivity).toHaveBeenCalledWith(
    "/api/prompt/add_to_school_library",
    expect.objectContaining({ orgs_shared_with: "org.1" }),
  );
});

test.each(["schools", "community"] as const)(
  "what is chosen for libraries of %s is dropped only after a question",
  async (place) => {
    requests.getActivityLibraryInfo.mockResolvedValue({
      subjects: { objects: [] },
      orgs_and_districts: { orgs: { objects: [] }, districts: { objects: [] } },
    } as unknown as LibraryInfo);
    const close = vi.fn<(activity: Activity) => void>();
    const activity = { prompt_id: "prompt.sea", grade_levels: ["K", "1"] };
    const publishing = new Publishing({ close } as never, { activity, place });
    await publishing.info.ensure();
    await publishing.openList("grades");
    // Taking the list unchanged turns K, 1 into 1, K. That is another order but no work, so
    // nothing may be asked for it.
    publishing.takeTicked();
    expect(publishing.holdsWork).toBe(false);
    await publishing.openList("grades");
    // Adding grade 3 is a real change, which leaving has to ask about.
    publishing.ticked.add("3");
    publishing.takeTicked();

    // The first leave gets "cancel" and must not close; the second gets "ok" and closes once.
    answers.push("cancel", "ok");
    publishing.leave();
    await expect.poll(() => alerts.at(-1)).toContain("Leave without saving?");
    expect(close).not.toHaveBeenCalled();
    publishing.leave();
    await expect.poll(() => close.mock.calls.length).toBe(1);
  },
);
