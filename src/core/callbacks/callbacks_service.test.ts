// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { callbacksService } from "./callbacks_service";

// The service is shared by all tests here and some callbacks stay registered, so each test uses an
// event name of its own.
test("a callback hears its event until it unregisters or fails", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const stays = vi.fn<() => void>();
  const leaves = vi.fn<() => void>();
  const fails = vi.fn<() => void>().mockImplementation(() => {
    throw new Error("No");
  });
  // Registered first, so that the others hearing 1 shows that an error doesn't stop the round. The
  // error also ends this registration: 2 never reaches it.
  callbacksService.register("saved", fails);
  const unregister = callbacksService.register("saved", leaves);
  callbacksService.register("saved", stays);
  callbacksService.notify("saved", 1);
  unregister();
  callbacksService.notify("saved", 2);
  expect([fails, leaves, stays].map((callback) => callback.mock.calls)).toEqual([[[1]], [[1]], [[1], [2]]]);
});

test("callbacks registered during a notification wait for the next", () => {
  const late = vi.fn<() => void>();
  const unregister = callbacksService.register("opened", () => callbacksService.register("opened", late));
  callbacksService.notify("opened");
  expect(late).not.toHaveBeenCalled();
  // Ends the outer registration alone; the late callback has its own key and stays.
  unregister();
  callbacksService.notify("opened");
  expect(late).toHaveBeenCalledOnce();
});

test("other tabs are told, and heard", async () => {
  // A second channel object of the same name stands for the other tab, because a channel doesn't
  // deliver a message to the object that posted it.
  const otherTab = new BroadcastChannel("callbacks-service-channel");
  const told = new Promise((resolve) => otherTab.addEventListener("message", ({ data }) => resolve(data)));
  const heard = vi.fn<() => void>();
  callbacksService.register("changed", heard);
  callbacksService.notifyOnBroadcastChannel("changed", "person.1");
  expect(await told).toEqual({ name: "changed", args: ["person.1"] });
  expect(heard).not.toHaveBeenCalled();
  otherTab.postMessage({ name: "changed", args: ["person.2"] });
  // Messages between channels arrive later, not during the call, hence the polling.
  await expect.poll(() => heard).toHaveBeenCalledExactlyOnceWith("person.2");
  otherTab.close();
});
