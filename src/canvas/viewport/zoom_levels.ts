/** Level 1 shows the whole page. */
export const VIEWPORT_ZOOM_LEVELS = [1, 1.5, 2, 2.5, 3, 3.5, 4];

export const MIN_ZOOM = VIEWPORT_ZOOM_LEVELS[0];
export const MAX_ZOOM = VIEWPORT_ZOOM_LEVELS[VIEWPORT_ZOOM_LEVELS.length - 1];
