/** Characters of a post's text. */
export const MAX_TEXT_LENGTH = 5000;

/** The longest voice recording of instructions and comments. */
export const MAX_RECORDING_TIME_MS = 120_500;

/** How often unread numbers are asked for at first. */
export const BADGE_POLL_INTERVAL_MS = 10_000;

/** From here on a date counts as never. */
export const FAR_FUTURE_YEARS = 10;

/** The latest day that can be picked. */
export const DATE_PICKER_MAX_DATE = new Date(2099, 1, 1);
