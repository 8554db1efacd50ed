// @vitest-environment jsdom
import { act, useState } from "react";
import { createRoot } from "react-dom/client";
import { beforeAll, expect, test, vi } from "vitest";
import { loadi18nNamespaces } from "../../strings";
import { setDayjsLocale } from "../../strings/dates";
import { TimePickerDropdown } from "./time_picker_dropdown";

// Without touch the component renders the field for typing, not the select. The rest of the module
// stays real.
vi.mock(import("../../core/environment/device_info"), async (original) => {
  const { deviceInfo, ...module } = await original();
  return { ...module, deviceInfo: { ...deviceInfo, isTouchEnabled: false } };
});

beforeAll(() => loadi18nNamespaces());

const heard: (Date | null)[] = [];

function Field() {
  const [time, setTime] = useState<Date | null>(null);
  const change = (next: Date) => {
    heard.push(next);
    setTime(next);
  };
  return (
    <TimePickerDropdown time={time} onChange={change} timeIncrement={30} trackingPrefix="scheduledTime" />
  );
}

test("a time keeps its half of the day in languages whose words for it can't be read back", async () => {
  // React warns about `act` unless this flag is set.
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  await setDayjsLocale("ko");
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  await act(async () => root.render(<Field />));
  const input = document.querySelector("input")!;
  const type = (text: string) => {
    // React watches `value` on the input itself to know what it last saw there. The prototype's
    // setter goes past that, so the event counts as a change.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")!.set!.call(input, text);
    input.dispatchEvent(new Event("input", { bubbles: true }));
  };

  await act(async () => input.focus());
  await act(async () => type("1530"));
  await act(async () => input.blur());
  expect(input.value).toBe("오후 3:30");
  await act(async () => input.focus());
  await act(async () => input.blur());

  // The mark for typing outlasts the first blur, so the second one reports again. It still gives
  // 15 because the field by then holds an entry with its time, and the Korean words needn't be
  // parsed.
  expect(heard.map((time) => time?.getHours())).toEqual([15, 15]);
  await act(async () => root.unmount());
});
