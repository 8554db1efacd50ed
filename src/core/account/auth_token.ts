import type { ConnectionIdentity } from "../api/graphql_client";
import { NativeBridge, NativeNamespace } from "../host/native_bridge";
import { accountStore } from "./account_store";

/** For whom GraphQL subscriptions speak; the REST client asks the account store itself. */
export function identifyConnection(): ConnectionIdentity {
  return { authToken: accountStore.authToken, classCodeStudentId: accountStore.authUser?.person_id };
}

// Earlier versions kept the sign-in directly in the phone app's secure storage. It is read once, moved to the
// stored accounts and removed.

export const getNativeToken = () => readLegacyValue("authToken");
export const getNativeRole = () => readLegacyValue("currentRole");
export const getNativeClassCodeStudentId = () => readLegacyValue("currentStudentId");

export const clearToken = () => removeLegacyValue("authToken");
export const clearRole = () => removeLegacyValue("currentRole");
export const clearClassCodeStudentId = () => removeLegacyValue("currentStudentId");
export const clearStoredPersonId = () => removeLegacyValue("personId");

async function readLegacyValue(key: string): Promise<string | undefined> {
  const value = await askHost("getItem", key);
  return (value as string | null | undefined) ?? undefined;
}

async function removeLegacyValue(key: string): Promise<void> {
  await askHost("removeItem", key);
}

/** Never fails: a plain browser has no such values, and a host that can't read them has none for us. */
async function askHost(action: "getItem" | "removeItem", key: string): Promise<unknown> {
  const message = { namespace: NativeNamespace.LocalStorage, action, parameters: { key, secure: true } };
  try {
    return NativeBridge.canSendMessage(message) ? await NativeBridge.sendMessage(message) : undefined;
  } catch (error) {
    console.error(`The phone app could not ${action} \`${key}\`:`, error);
    return undefined;
  }
}
