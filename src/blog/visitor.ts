import { reaction } from "mobx";
import { accountStore } from "../core/account/account_store";
import { closeAccount, openAccount } from "../core/account/open_account";
import { post } from "../core/api/request";
import type { AuthUser } from "../core/records/account";
import type { SignedInPerson } from "../core/records/sign_in";
import { clearBrowserCookies } from "../core/storage/cookies";
import type { Draft } from "../journal";

/** Who reads the blog: somebody with an account of their own, or anybody. */
export const visitor = {
  /** What they are writing, by the ids of its posts. Those come and go with each filter. */
  comments: new Map<string, Draft>(),

  /** A device that a class shares is nobody here. */
  get user(): AuthUser | undefined {
    return accountStore.status === "AUTHED_USER" ? accountStore.authUser : undefined;
  },

  /** False when the account couldn't be loaded: the page itself tells it, and offers to try again. */
  async signIn({ person, user_token }: SignedInPerson): Promise<boolean> {
    clearBrowserCookies();
    await openAccount({ authToken: user_token, personId: person.person_id });
    return visitor.user !== undefined;
  },

  async signOut(reason?: string): Promise<void> {
    // While the token is still there, or the session would live on.
    post("/api/auth/logout", { reason }, { keepalive: true, outlivesAccount: true, movesNobody: true }).catch(
      () => {},
    );
    clearBrowserCookies();
    await closeAccount();
  },
};

// Whoever signs in goes on with their words. After a sign-out somebody else may come.
reaction(
  () => visitor.user?.person_id,
  (_, lastId) => lastId && (visitor.comments = new Map()),
);
