import { useSyncExternalStore } from "react";

/** Answers what ends that. */
export function hearNetworkChanges(changed: () => void): () => void {
  window.addEventListener("online", changed);
  window.addEventListener("offline", changed);
  return () => {
    window.removeEventListener("online", changed);
    window.removeEventListener("offline", changed);
  };
}

export function useOnlineStatus(): boolean {
  return useSyncExternalStore(hearNetworkChanges, () => navigator.onLine);
}
