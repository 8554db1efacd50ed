import { clearWithUser } from "../store/user_data";
import type { ApiError } from "./api_error";

const MOST_LOST_KEYS = 200;
/** Of what may have been done although no reply said so. */
const lostKeys = new Map<string, string>();
clearWithUser({ clearUserData: () => lostKeys.clear() });

/**
 * Sends a deed under a key, by which the service does it once. When no reply came, the next one that says the same
 * gets the same key. Two that say the same at the same time are two deeds.
 */
export async function sendOnce<Reply>(deed: string, send: (key: string) => Promise<Reply>): Promise<Reply> {
  const key = lostKeys.get(deed) ?? crypto.randomUUID();
  lostKeys.delete(deed);
  try {
    return await send(key);
  } catch (error) {
    const mayBeDone = (error as ApiError).suggestedAction === "retry";
    if (mayBeDone) keep(deed, key);
    throw error;
  }
}

function keep(deed: string, key: string): void {
  const [oldest] = lostKeys.keys();
  if (lostKeys.size === MOST_LOST_KEYS) lostKeys.delete(oldest!);
  lostKeys.set(deed, key);
}

const fileKeys = new WeakMap<Blob, string>();

/** The key of a body that holds the file: the same for as long as the page has it. */
export function keyOf(file: Blob): string {
  const key = fileKeys.get(file) ?? crypto.randomUUID();
  fileKeys.set(file, key);
  return key;
}
