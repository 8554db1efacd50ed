export const MIN_PASSWORD_LENGTH = 8;

/** Of those that a teacher sets for a student: children type them. */
export const MIN_STUDENT_PASSWORD_LENGTH = 4;

/** Milliseconds until a code may be sent by e-mail again. */
export const RESEND_MFA_EMAIL_CODE_DELAY = 30_000;

export const MAX_ACCOUNT_SWITCHER_ACCOUNTS = 10;
