export const UploadSourceTagsVars = {
  GOOGLE_DRIVE_SOURCE_TAG: "source_webapp-google-drive-picker",
  /** Followed by the type that a file had in Drive. */
  ORIGINAL_TYPE_PREFIX: "original-type_",
} as const;

export const MIN_PASSWORD_LENGTH = 8;

/** Milliseconds until a code may be sent by e-mail again. */
export const RESEND_MFA_EMAIL_CODE_DELAY = 30_000;

export const MAX_ACCOUNT_SWITCHER_ACCOUNTS = 10;
