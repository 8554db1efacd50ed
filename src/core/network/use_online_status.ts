/*
 * Rerenders components when, after a connection event of the browser, `isOnline` answers
 * differently.
 */
import { useSyncExternalStore } from "react";
import { isOnline } from "./lost_line";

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
  // A subscriber written inline would be new at each render, making React subscribe again.
  return useSyncExternalStore(hearNetworkChanges, isOnline);
}
