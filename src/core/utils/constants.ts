/** Milliseconds until a code may be sent by e-mail again. */
export const RESEND_MFA_EMAIL_CODE_DELAY = 30_000;

export const MAX_ACCOUNT_SWITCHER_ACCOUNTS = 10;
