import { autorun } from "mobx";
import { accountStore } from "../account/account_store";
import { post } from "../api/request";
import { NativeBridge, NativeNamespace } from "./native_bridge";

/** The phone app gets its notifications from one of two services. Ours calls them by other names. */
const KINDS = { fcm: "gcm", apns: "apn" };

type TokenType = keyof typeof KINDS;

/** In the body, as addresses are written to logs. A failure is neither told nor tried again, and moves nobody. */
async function send(
  deed: "register" | "unregister",
  type: TokenType,
  token: string | undefined,
  person_id?: string,
): Promise<void> {
  const kind = KINDS[type];
  if (!kind || !token) return;
  const params = { person_id, is_firebase_token: type === "fcm" || undefined, [`${kind}_token`]: token };
  const options = { onlyNow: true, movesNobody: true, outlivesAccount: deed === "unregister" };
  await post(`/api/auth/${deed}_${kind}_token`, params, options).catch(() => {});
}

/** The device gets no more of what is meant for the person, who may have signed out by now. */
export async function unregisterPushToken(
  type: TokenType,
  token: string | undefined,
  person_id: string | null,
): Promise<void> {
  if (person_id) await send("unregister", type, token, person_id);
}

/** Whoever signs in gets their notifications on this device: the app tells by which token. */
export function watchPushToken(): () => void {
  return autorun(() => {
    const personId = accountStore.authUser?.person_id;
    const message = { namespace: NativeNamespace.Push, action: "checkPushToken", parameters: { personId } };
    if (personId && NativeBridge.canSendMessage(message)) {
      const reply = NativeBridge.sendMessage<PushTokens>(message);
      reply.then((tokens) => takeTokens(tokens, personId)).catch((error: unknown) => console.error(error));
    }
  });
}

interface PushTokens {
  tokenType: TokenType;
  newToken?: string;
  oldToken?: string;
}

/** The old one ends last, so that no notification is lost between them. */
async function takeTokens({ tokenType, newToken, oldToken }: PushTokens, personId: string): Promise<void> {
  await send("register", tokenType, newToken);
  await unregisterPushToken(tokenType, oldToken, personId);
}
