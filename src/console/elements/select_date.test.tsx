// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { dayjs, loadi18nNamespaces } from "../../strings";
import { setDayjsLocale } from "../../strings/dates";
import { SelectDate, type StartTime } from "./select_date";

beforeAll(loadi18nNamespaces);
// The locale is shared by all that uses dayjs, so it is put back even when a test fails.
afterEach(async () => {
  await setDayjsLocale("en");
});

test("a date is read in the order in which the browser shows it, and counts only while it can be read", async () => {
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  // Here the day comes before the month: 05/03 is 5 March, where "en" would read 3 May.
  await setDayjsLocale("en-GB");
  let start: StartTime;
  const element = document.body.appendChild(document.createElement("div"));
  const root = createRoot(element);
  await act(async () => root.render(<SelectDate onUpdateTimestamp={(time) => (start = time)} />));
  expect(start).toBe("");

  const field = element.querySelector<HTMLInputElement>('input:not([type="radio"])')!;
  // React notes values that are set on the element itself and would then ignore the input event.
  // The prototype's setter goes past that, so the event counts as a change.
  const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")!.set!;
  await act(async () => field.focus());
  const type = (text: string) =>
    act(async () => {
      write.call(field, text);
      field.dispatchEvent(new Event("input", { bubbles: true }));
    });
  // A time that has passed is reported as "", so the dates lie in the next year.
  const year = dayjs().year() + 1;
  await type(`05/03/${year}`);
  expect(dayjs.unix(Number(start)).format("YYYY-MM-DD")).toBe(`${year}-03-05`);
  await type(`31/02/${year}`);
  expect(start).toBeUndefined();
  // A readable date first, so that the undefined below comes from emptying the field and isn't
  // left over from 31 February.
  await type(`05/03/${year}`);
  await type("");
  await act(async () => field.blur());
  expect([start, field.value]).toEqual([undefined, ""]);
  await act(async () => root.unmount());
});
