/** How often unread numbers are asked for at first. */
export const BADGE_POLL_INTERVAL_MS = 10_000;

/** The latest day that can be picked. */
export const DATE_PICKER_MAX_DATE = new Date(2099, 1, 1);
