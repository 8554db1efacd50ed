/** What Google's keys mean for the person, tried in this order. */
const CAUSES = {
  authSuppressedByUserCooldown: /^suppressed_by_user$/,
  googleAuthClosedByUser: /^popup_closed_by_user$/,
  googleAuthDeniedByUser: /^access_denied$/,
  thirdPartyCookiesBlockedByUser: /^(idpiframe_initialization_failed|opt_out_or_no_session)$/,
  popupBlockerEnabledByUser: /^popup_blocked_by_browser$/,
  insufficientAccess: /^insufficient_access$/,
  blockedIPAddress: /Requests from IP address.*are blocked/is,
} as const;

/**
 * These names are also the fields of `GoogleAuthError`, so a new cause needs a field of the same
 * name there.
 */
type Cause = keyof typeof CAUSES;

/**
 * A cause without a text here leaves Google's key as the error's message.
 */
const MESSAGES: Partial<Record<Cause, string>> = {
  thirdPartyCookiesBlockedByUser: "Please enable third-party cookies and site data in your browser settings.",
  popupBlockerEnabledByUser: "Pop-up blocked.  Please disable pop-up blockers in your browser first.",
  insufficientAccess: "Please grant Kivora full access to use this feature.",
};

/** Every failure of Google, by one of its keys. At most one of the causes is true. */
export class GoogleAuthError extends Error implements Partial<Record<Cause, boolean>> {
  /**
   * A cause that doesn't apply stays undefined rather than false.
   */
  readonly authSuppressedByUserCooldown?: boolean;
  readonly googleAuthClosedByUser?: boolean;
  readonly googleAuthDeniedByUser?: boolean;
  readonly thirdPartyCookiesBlockedByUser?: boolean;
  readonly popupBlockerEnabledByUser?: boolean;
  readonly insufficientAccess?: boolean;
  readonly blockedIPAddress?: boolean;

  constructor(readonly native_error_key: string) {
    // The first match wins. "popup_blocked_by_browser" sets `popupBlockerEnabledByUser` and takes
    // its text from `MESSAGES`; "popup_closed_by_user" sets its field but keeps the key as
    // message. The raw key stays in `native_error_key` either way.
    const cause = (Object.keys(CAUSES) as Cause[]).find((name) => CAUSES[name].test(native_error_key));
    super((cause && MESSAGES[cause]) ?? native_error_key);
    if (cause) this[cause] = true;
  }
}
