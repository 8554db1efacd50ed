// @vitest-environment jsdom
import { afterEach, expect, test, vi } from "vitest";
import { beginConsole } from "../lifetime";
import { BrowserExtensionService } from "./browser_extension_service";
import { answerOtherTabs, getOtherPaths } from "./instance_connector";

const otherTab = new BroadcastChannel("instance-connector");
afterEach(() => {
  otherTab.onmessage = null;
});

test("a tab asks the others what they show, and answers when they ask", async () => {
  otherTab.onmessage = ({ data }) => {
    if (!data.question) return;
    const answer = { path: "/item/new/class/class.1", isCreativeToolsPath: true };
    otherTab.postMessage({ id: data.id, answer });
    otherTab.postMessage({ id: "somebody else's", answer });
  };
  const stopAnswering = answerOtherTabs();
  expect(await getOtherPaths()).toEqual([{ path: "/item/new/class/class.1", isCreativeToolsPath: true }]);

  const answered = new Promise((done) => (otherTab.onmessage = ({ data }) => done(data)));
  window.location.hash = "#/item/item.1/edit/user/person.1";
  otherTab.postMessage({ id: "1", question: "check_for_creative_tools" });
  expect(await answered).toEqual({
    id: "1",
    answer: { path: "/item/item.1/edit/user/person.1", isCreativeToolsPath: true },
  });
  stopAnswering();
});

test("only screenshots that come from this very page reach the canvas", () => {
  const end = beginConsole();
  const service = new BrowserExtensionService();
  const updates = vi.fn<(event: Event) => void>();
  document.addEventListener("canvasUpdate", updates);
  service.registerDrawingContentListener();

  const screenshot = {
    type: "screenshot",
    siteURL: "https://kivora.test/bean",
    imageDataURI: `data:image/png;base64,${btoa("bean")}`,
    destination: "open_tab",
  };
  const send = (data: object, options: MessageEventInit = {}) =>
    window.dispatchEvent(
      new MessageEvent("message", { data, origin: window.location.origin, source: window, ...options }),
    );
  send({ ...screenshot, siteURL: "javascript:alert(1)" });
  send({ ...screenshot, imageDataURI: "https://evil.test/bean.png" });
  send(screenshot, { source: null });
  send(screenshot, { origin: "https://evil.test" });
  expect(updates).not.toHaveBeenCalled();

  send(screenshot);
  const { detail } = updates.mock.calls[0]![0] as CustomEvent<{ file: Blob }>;
  expect(detail).toMatchObject({ action: "add_image", siteURL: screenshot.siteURL, animation: "fadeIn" });
  expect(detail.file.size).toBe(4);
  service.deregisterDrawingContentListener();
  end();
});
