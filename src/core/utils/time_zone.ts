let lastOffset: number | undefined;
let zone: string;

export const secondsEastOfUtc = (): number => -60 * new Date().getTimezoneOffset();

/** By these the service knows which day it is here, also for a post of last summer: the offset is that of now alone. */
export function clockParams() {
  const _tz_offset = secondsEastOfUtc();
  if (_tz_offset !== lastOffset) {
    lastOffset = _tz_offset;
    // A slow tablet takes long to find it.
    zone = Intl.DateTimeFormat().resolvedOptions().timeZone;
  }
  return { _tz_offset, _time_zone: zone };
}
