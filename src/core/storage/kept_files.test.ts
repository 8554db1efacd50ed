/*
 * Checks that names of parts stay with their Blob objects, so a film rebuilt from the same parts
 * is described alike.
 */
import { expect, test } from "vitest";
import { getFileFromBlob } from "../assets/asset_data";
import { keptFiles, madeOf } from "./kept_files";

test("a film that has grown, or got a name, isn't stored once more", () => {
  const parts = ["First we put", " the bean"].map((part) => new Blob([part]));
  const filmOf = (some: Blob[]) => keptFiles.describe(madeOf(some, new Blob(some))).keptParts;
  const named = getFileFromBlob(madeOf(parts, new Blob(parts)), "bean.mp4");
  expect(keptFiles.describe(named)).toMatchObject({ keptParts: filmOf(parts), name: "bean.mp4" });
  // The first part keeps its name; only the added one gets a new random one.
  expect(filmOf(parts)).toEqual([...filmOf(parts.slice(0, 1)), expect.any(String)]);
});
