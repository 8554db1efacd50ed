import { buildSettings } from "../build_settings";

/** Asks for a small file from time to time, and more often while nothing answers. */
export function pollNetwork(
  tell: (isOnline: boolean) => void,
  interval: number,
  check: () => Promise<unknown> = reachFilesServer,
): () => void {
  let wasOnline: boolean | undefined;
  let hasEnded = false;
  let nextCheck: ReturnType<typeof setTimeout>;
  const poll = async () => {
    const isOnline = await check().then(
      () => true,
      () => false,
    );
    if (hasEnded) return;
    nextCheck = setTimeout(poll, isOnline ? interval : interval / 2);
    if (isOnline !== wasOnline) tell(isOnline);
    wasOnline = isOnline;
  };
  void poll();
  return () => {
    hasEnded = true;
    clearTimeout(nextCheck);
  };
}

/** Any reply will do, also one that reports an error: the network works. */
function reachFilesServer(): Promise<Response> {
  const address = `${buildSettings.filesOrigin}/admin_tool_uploads/user-network-check`;
  return fetch(address, { signal: AbortSignal.timeout(5000) });
}
