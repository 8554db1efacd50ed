import { completeSignIn } from "../../console/account/sign_in";
import type { LoginResponse } from "../../console/account/sign_in";
import type { Role } from "../../core/records/account";
import { connectLaunch } from "./launch_account";

/**
 * Takes over the account that the service has signed in, and goes on once its dashboard has come or failed. After a lost
 * connection it rejects, and still goes on when the person has tried again.
 */
export function signIn(
  reply: LoginResponse,
  role: Role,
  goOn: () => unknown,
  /** Where the person looks at another window just now, `connectLaunch` follows when they are back. */
  { asksLater = false } = {},
): Promise<void> {
  return new Promise((resolve, reject) => {
    const finish = async () => {
      if (!asksLater && "person" in reply && !(await connectLaunch(reply))) return;
      await goOn();
    };
    completeSignIn(reply, role, () => void finish().then(resolve, reject)).catch(reject);
  });
}
