import { useCallback, useSyncExternalStore } from "react";

/** Narrowest window of each width class, in pixels. Media queries in styles repeat them. */
export const BREAKPOINTS = { sm: 600, md: 992 } as const;

/** Right on the first render, so that no layout flickers. */
export function useMediaQuery(query: string): boolean {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const media = matchMedia(query);
      media.addEventListener("change", onChange);
      return () => media.removeEventListener("change", onChange);
    },
    [query],
  );
  return useSyncExternalStore(subscribe, () => matchMedia(query).matches);
}
