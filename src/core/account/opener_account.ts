import type { Role } from "../records/account";
import { getLtiLaunchId } from "./lti_launch";

/** What a page needs to go on as somebody. */
interface AccountInUse {
  authToken?: string;
  personId?: string;
  classId?: string;
  role?: Role;
}

declare global {
  interface Window {
    /** For the tabs that the page of a launch opens. */
    getLaunchAccount?: () => AccountInUse & { launchId: string | null };
  }
}

/**
 * Browsers keep the storage of a framed page apart from that of tabs: one that is opened from the frame of a learning
 * platform would be signed out, or signed in as whoever used such a tab last. So it asks the page that opened it.
 */
export function shareAccountWithTabs(read: () => AccountInUse): void {
  if (globalThis.window) window.getLaunchAccount = () => ({ ...read(), launchId: getLtiLaunchId() });
}

/** Nothing unless a page of the same launch has opened this one. */
export function accountOfOpener(): AccountInUse | undefined {
  const launchId = getLtiLaunchId();
  if (!launchId) return undefined;
  try {
    const shared = (window.opener as Window | null)?.getLaunchAccount?.();
    if (shared?.launchId !== launchId || !shared.authToken) return undefined;
    const { launchId: _, ...account } = shared;
    return account;
  } catch {
    // It belongs to somebody else.
    return undefined;
  }
}
