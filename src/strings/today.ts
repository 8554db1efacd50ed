import type { Dayjs } from "dayjs";
import { createAtom } from "mobx";
import { dayjs } from "./dates";

/** A timer until midnight would be late on a device that slept, or has travelled. */
const CHECK_MS = 60_000;

let timer: ReturnType<typeof setInterval>;
const dayOnShow = createAtom(
  "today",
  () => {
    let shown = startOfDay();
    timer = setInterval(() => {
      const now = startOfDay();
      if (now.isSame(shown)) return;
      shown = now;
      dayOnShow.reportChanged();
    }, CHECK_MS);
  },
  () => clearInterval(timer),
);

const startOfDay = () => dayjs().startOf("day");

/** The beginning of the reader's day. What is drawn by it follows: many leave a tab open over night. */
export function today(): Dayjs {
  dayOnShow.reportObserved();
  return startOfDay();
}
