/** What ClassLink has added to the address. */
export interface ClasslinkReturn {
  code?: string;
  state?: string;
}

declare global {
  interface Window {
    /** Set by a page in a learning platform's frame that waits for a sign-in in another tab. Answers whether it worked. */
    finishClasslinkSignIn?: (returned: ClasslinkReturn) => Promise<boolean>;
  }
}

/**
 * A frame and a tab share neither accounts nor cookies. So the tab, to which ClassLink returns, only hands the code to
 * the frame that opened it, which knows its own question, signs in itself, and tells of a failure. Undefined when nobody
 * waits there.
 */
export async function handToFrame(returned: ClasslinkReturn): Promise<boolean | undefined> {
  try {
    return await (window.opener as Window | null)?.finishClasslinkSignIn?.(returned);
  } catch {
    // Another site has opened this tab.
    return undefined;
  }
}
