/** Sent by the account service to `callbacksService`. */
export const AccountServiceEvents = {
  LOGGED_OUT: "accountService.loggedOut",
  /** Brings the record of the person or the class; null after a sign-out. */
  USER_INFO_CHANGED: "accountService.userInfoChanged",
  CURRENT_SCHOOL_CHANGED: "accountService.currentSchoolChanged",
  CURRENT_MENU_ITEM_CHANGED: "accountService.currentMenuItemChanged",
  /** Brings the role. */
  CURRENT_ROLE_CHANGED: "accountService.currentRoleChanged",
} as const;
