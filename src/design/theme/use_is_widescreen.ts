import { BREAKPOINTS, useMediaQuery } from "./use_media_query";

/** False on phones, where menus rise from below and one thing fills the screen. */
export function useIsWidescreen(): boolean {
  return useMediaQuery(`(min-width: ${BREAKPOINTS.sm}px)`);
}
