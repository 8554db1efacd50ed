/*
 * Checks that AddFiles handles overlapping drops one after the other and cuts the second to the
 * room that is left. Dialogs are replaced by a list of alerts, and resizing by a wait.
 */
import { beforeAll, expect, test, vi } from "vitest";
import type { AssetData } from "../../../core/assets/asset_data";
import { alerts } from "../../../design/dialogs/test_alerts";
import { loadi18nNamespaces } from "../../../strings";
import type { CreateSteps } from "../create_steps";
import { ChosenPhotos } from "./chosen_photos";

vi.mock("../../../design/dialogs/ask", () => import("../../../design/dialogs/test_alerts"));
vi.mock("../../../media", () => ({
  // It waits as many milliseconds as fileSize says. The second drop has the smaller files, so
  // without a queue its photos would overtake the first.
  resizePickedImageAsset: async (photo: AssetData) => {
    // Large pictures take longer.
    await new Promise((resolve) => setTimeout(resolve, photo.fileSize));
    return photo;
  },
}));
beforeAll(loadi18nNamespaces);
const { AddFiles } = await import("./add_files");

test("photos dropped while others are still being read keep their order, and to the room that is left", async () => {
  const photos = new ChosenPhotos();
  // Images touch only the photos of the steps, so the cast can leave out the rest.
  const files = new AddFiles({ photos } as CreateSteps);
  const drop = (count: number, name: string, size: number) =>
    files.takeFiles(
      Array.from({ length: count }, (_, index) => {
        return new File(["x".repeat(size)], `${name}${index}.png`, { type: "image/png" });
      }),
    );
  await Promise.all([drop(8, "a", 5), drop(5, "b", 1)]);
  expect(photos.images.map(({ file }) => (file as File).name)).toEqual([
    ...["a0.png", "a1.png", "a2.png", "a3.png", "a4.png", "a5.png", "a6.png", "a7.png"],
    ...["b0.png", "b1.png"],
  ]);
  // Only the second drop overflows, and it brings one message, not one for each of its three
  // surplus files.
  expect(alerts).toHaveLength(1);
  // What people call their files reaches no report.
  expect(new Set(photos.images.map(({ fileName }) => fileName))).toEqual(new Set(["web_image_upload.png"]));
});
