import { accountStore } from "../../core/account/account_store";
import { NativeBridge } from "../../core/host/native_bridge";
import { signOut } from "../account/sign_out";
import { features } from "../features";
import { onConsoleEnd } from "../lifetime";

const CHANNEL = "didSignInWithThirdPartyProvider";

interface ProviderSignIn {
  type: string;
  code: string;
}

/** The phone app opens the pages of Clever and ClassLink itself, and hands on the code with which they end. */
export function takeSignInsOfHost(): void {
  const token = NativeBridge.subscribeToChannel<ProviderSignIn>(CHANNEL, (signIn) => void finish(signIn));
  onConsoleEnd(() => NativeBridge.unsubscribeFromChannel(CHANNEL, token));
}

async function finish({ type, code }: ProviderSignIn): Promise<void> {
  // A sign-out that is still clearing up would take the new account with it.
  if (accountStore.status !== "LOGGED_OUT") {
    await signOut({ reason: `${CHANNEL}: already signed in` });
  }
  if (type === "classlink") features.authService.handleClasslinkAuthOnMobile(code);
  if (type === "clever") features.authService.handleCleverAuthOnMobile(code);
}
