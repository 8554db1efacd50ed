// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { deviceInfo } from "../../core/environment/device_info";
import { copyText } from "./copy_text";
import { alerts } from "./test_alerts";

vi.mock("./ask", () => import("./test_alerts"));

test.each([
  ["a browser", false],
  ["Android", true],
])("%s that refuses a copy is no success, and people hear of it", async (_, isAndroidBrowser) => {
  // Chooses the way to copy: false leads to the clipboard, which rejects, true to `execCommand`,
  // which answers false.
  vi.spyOn(deviceInfo, "isAndroidBrowser", "get").mockReturnValue(isAndroidBrowser as never);
  vi.stubGlobal("navigator", { clipboard: { writeText: () => Promise.reject(new Error("Not allowed")) } });
  document.execCommand = () => false;
  expect(await copyText("ABCDE")).toBe(false);
  // `splice(0)` also empties the shared list, so the second case doesn't find the alert of the
  // first.
  expect(alerts.splice(0)).toEqual(["Sorry, this couldn't be copied."]);
});
