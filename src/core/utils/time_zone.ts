let lastOffset: number | undefined;
let zone: string;

export const secondsEastOfUtc = (): number => -60 * new Date().getTimezoneOffset();

/** By these the service knows which day it is here, also for a post of last summer: the offset is that of now alone. */
export function clockParams() {
  const _tz_offset = secondsEastOfUtc();
  if (_tz_offset !== lastOffset) {
    lastOffset = _tz_offset;
    zone = timeZone();
  }
  return { _tz_offset, _time_zone: zone };
}

/** The first request waits for it. Newer browsers know it at once; for `Intl` a slow tablet loads tables for 100 ms. */
function timeZone(): string {
  const { Temporal } = globalThis as { Temporal?: { Now: { timeZoneId(): string } } };
  return Temporal?.Now.timeZoneId() ?? Intl.DateTimeFormat().resolvedOptions().timeZone;
}
