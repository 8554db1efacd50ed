/** Refusals of the service that screens answer in their own way. */
export const SERVER_ERROR_CODES = {
  /** Somebody typed the code for joining a class where the code for signing in belongs. */
  joinCodeInClassCodeBox: 671,
  /** The link of a password reset or an activation has been used, or is too old. */
  invalidPasswordResetToken: 613,
  accountAlreadyActivated: 1017,
  /** The class changed what its members may see, so the whole page is out of date. */
  approvedItemsVisibleToClass: 1031,
  emailInUse: 614,
  /** As good as joined. */
  alreadyMemberOfClass: 690,
} as const;
