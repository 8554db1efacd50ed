// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { afterEach, expect, test, vi } from "vitest";
import "../host/native_bridge";
import type { SuggestedAction } from "./api_error";
import { useGet } from "./use_request";

/**
 * Takes the place of `fetch` in both tests, so its calls show the addresses as they would go out.
 */
const ask = vi.fn<(address: string) => Promise<Response>>();
vi.stubGlobal("fetch", ask);
// React expects this flag wherever `act` is used and warns without it.
vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
afterEach(() => {
  vi.restoreAllMocks();
});

const reply = (response: unknown) => Response.json({ status: "OK", response });

/**
 * `latest` is replaced at every render, which is why `state` is a function: a value taken once
 * would go stale. The plain `{ a: 1 }` has no member of whole options and so counts as parameters.
 */
function mount(onDismiss?: (action: SuggestedAction) => void) {
  let latest!: ReturnType<typeof useGet<string>>;
  const Asks = () => {
    latest = useGet<string>("/api/x", { a: 1 }, "userAction", onDismiss);
    return null;
  };
  const root = createRoot(document.createElement("div"));
  act(() => root.render(<Asks />));
  return {
    state: () => latest,
    run: (...extras: Parameters<typeof latest.run>) => act(async () => latest.run(...extras)),
  };
}

test("only the latest run counts", async () => {
  const replies: ((response: Response) => void)[] = [];
  // Each request stays open until the test answers it, so the replies can come in the wrong order.
  ask.mockImplementation(() => new Promise((answer) => replies.push(answer)));
  const { state, run } = mount();
  expect(ask).not.toHaveBeenCalled();
  // The word "undefined" is dropped like a missing value, which leaves only `a=1` in the address.
  await run({ b: "undefined" });
  await run({ b: 2 });
  expect(ask.mock.calls.map(([address]) => address)).toEqual(["/api/x?a=1", "/api/x?a=1&b=2"]);
  await act(async () => replies[1]!(reply("second")));
  // The first run's reply comes last and must not replace the second's.
  await act(async () => replies[0]!(reply("first")));
  expect(state()).toMatchObject({ isLoading: false, data: { result: "second" } });
});

test("the phone app shows the error, and its retry runs the same request again", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const shown: { messageId: string; parameters: object }[] = [];
  vi.stubGlobal("webappBridge", { messageHandlers: { alert: { postMessage: shown.push.bind(shown) } } });
  nativeBridgeMessageHandler.register({ alert: ["apiErrorAlert"] });
  // A 500 is a reply, so `fetchWithRetry` doesn't send it again, and each address below stands for
  // one run. The reset also drops the calls of the test before.
  ask.mockReset().mockImplementation(async () => new Response("", { status: 500 }));
  const onDismiss = vi.fn<(action: SuggestedAction) => void>();
  const { state, run } = mount(onDismiss);
  await run({ b: 2 });
  expect(shown).toMatchObject([{ parameters: { requestReason: "userAction", suggestedAction: "retry" } }]);

  await act(async () => nativeBridgeMessageHandler.respond(shown[0]!.messageId, "retry"));
  // The retry keeps `b=2`, since the parameters of a run are handed on to its retry.
  expect(ask.mock.calls.map(([address]) => address)).toEqual(["/api/x?a=1&b=2", "/api/x?a=1&b=2"]);
  // A retry passes through `onDismissError` too, which holds it back from the caller.
  expect(onDismiss).not.toHaveBeenCalled();
  await act(async () => nativeBridgeMessageHandler.respond(shown[1]!.messageId, "cancel"));
  expect(onDismiss).toHaveBeenCalledWith("cancel");
  // The second failure is a new result and brings a second alert; "cancel" sends nothing, so there
  // is no third.
  expect(shown).toHaveLength(2);
  expect(state().data?.error?.code).toBe(500);
});
