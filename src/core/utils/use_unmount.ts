import { useEffect, useRef } from "react";

/** Runs the callback of the last render when the component goes away. */
export function useUnmount(callback: () => void): void {
  const latest = useRef(callback);
  useEffect(() => {
    latest.current = callback;
  });
  useEffect(() => () => latest.current(), []);
}
