/** What ClassLink has added to the address. */
export interface ClasslinkReturn {
  code?: string;
  state?: string;
}

declare global {
  interface Window {
    /** Set by a page in a learning platform's frame that waits for a sign-in in another tab. */
    finishClasslinkSignIn?: (returned: ClasslinkReturn) => Promise<void>;
  }
}

/**
 * A frame and a tab share neither accounts nor cookies. So the tab, to which ClassLink returns, only hands the code to
 * the frame that opened it, which knows its own question and signs in itself. False when nobody waits there.
 */
export async function handToFrame(returned: ClasslinkReturn): Promise<boolean> {
  try {
    const finish = (window.opener as Window | null)?.finishClasslinkSignIn;
    if (!finish) return false;
    await finish(returned);
    return true;
  } catch {
    // Another site has opened this tab.
    return false;
  }
}
