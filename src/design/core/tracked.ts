import { useEventTracking } from "../../core/tracking/tracking_context";

/** What every control that one presses takes, besides the attributes of its element. */
export interface Tracked {
  /** Records this event on each press. */
  instrument?: string | false;
  eventProperties?: Record<string, unknown>;
  testId?: string;
}

export function useTrackedClick<Event>({
  instrument,
  eventProperties,
  onClick,
}: Tracked & { onClick?: (event: Event) => void }) {
  const tracking = useEventTracking();
  return instrument ? tracking.instrument(instrument, onClick, eventProperties) : onClick;
}
