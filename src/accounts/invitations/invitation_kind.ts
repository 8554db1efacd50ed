import type { RouteParams } from "../../console/router/search";

export interface Invitation {
  /** "added": they are already what they are invited to be. "email_mismatch": it is for somebody else. */
  result: "valid" | "invalid" | "email_mismatch" | "added";
  /** Of the class or the school. */
  place?: string;
  inviter?: string;
}

/** What a link can invite somebody to: to teach a class, or to administer a school. */
export interface InvitationKind {
  title: string;
  role: "teacher" | "org_admin";
  /** "a teacher" */
  roleName: string;
  /** Who can send a new one. */
  sender: string;
  /** What the service is told of it. */
  params(route: RouteParams): Record<string, string>;
  check(params: Record<string, string>): Promise<Invitation>;
  processPath: `/api/${string}`;
  /** After an answer that didn't arrive the question stays. Otherwise one ends at home. */
  asksAgain?: boolean;
  signOutReason: string;
  /** Where it is answered, after the sign-in. */
  answerPath(route: RouteParams): string;
  /** Marks the way through the sign-up. */
  signUpMark: Record<string, string>;
  /** The class or the school. */
  placePath(route: RouteParams): string;
  /** On the buttons that lead there and home. */
  goToPlace: string;
  goHome: string;
}
