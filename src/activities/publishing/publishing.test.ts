import { expect, test, vi } from "vitest";
import type { Activity, LibraryInfo } from "../../core/records/activity";
import { startTestConsole } from "../../console/test_console";
import { answers } from "../../design/dialogs/test_alerts";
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
  const withdrawn: Activity = { prompt_id: "prompt.sea", library_audiences: { objects: [] } };
  const published = {
    ...withdrawn,
    library_audiences: { objects: ["org"] },
    orgs_shared_with: ["org.1"],
  } as Activity;
  requests.removeActivityFromOrg.mockResolvedValue(withdrawn);
  requests.changeActivity.mockResolvedValue(published);

  const publishing = new Publishing({} as never, { activity: published, place: "schools" });
  await publishing.info.ensure();
  answers.push("ok");
  await publishing.deed.run();
  await publishing.deed.run();
  expect(requests.changeActivity).toHaveBeenCalledWith(
    "/api/prompt/add_to_school_library",
    expect.objectContaining({ orgs_shared_with: "org.1" }),
  );
});
