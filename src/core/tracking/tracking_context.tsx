/*
 * Gathers properties on the way down the component tree and adds them to events recorded below.
 * Each wrapper merges its data into what it finds above and passes on the result. The hook reads
 * the nearest result and gives functions that record with it.
 */
import { createContext, useContext, useMemo, type ComponentType } from "react";
import { recordEvent } from "./analytics";
import { toReportedPlatform } from "./platform";

type Properties = Record<string, unknown>;

const TrackingContext = createContext<Properties>({});

/** Adds the data to every event that is recorded inside the component. */
function withTracking(data: Properties) {
  return function wrap<Props extends object>(Component: ComponentType<Props>): ComponentType<Props> {
    return function Tracked(props: Props) {
      const outer = useContext(TrackingContext);
      // The inner data wins over the outer. It is fixed when the component is wrapped, so only
      // `outer` can change the result.
      const context = useMemo(() => ({ ...outer, ...data }), [outer]);
      return (
        <TrackingContext value={context}>
          <Component {...props} />
        </TrackingContext>
      );
    };
  };
}

export const withAmplitude = (platform: string) => withTracking({ platform: toReportedPlatform(platform) });

export const withScreenTracking = (screen: string) => withTracking({ screen });

export function useEventTracking() {
  const context = useContext(TrackingContext);
  return useMemo(() => {
    const trackEvent = (eventType: string, properties?: Properties) =>
      recordEvent({ ...context, ...properties, eventType });

    /** Records the event each time the handler runs. */
    const instrument =
      <Arguments extends unknown[]>(
        eventType: string,
        handler?: (...args: Arguments) => void,
        properties?: Properties,
      ) =>
      (...args: Arguments) => {
        // Recorded first, so the event counts even if the handler throws or is absent.
        trackEvent(eventType, properties);
        handler?.(...args);
      };
    return { trackEvent, instrument };
  }, [context]);
}
