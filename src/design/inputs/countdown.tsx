/*
 * Counts down from the `seconds` of the first render, one per timer, and lets the children draw
 * the number.
 */
import { useEffect, useRef, useState, type ReactNode } from "react";

interface CountdownProps {
  seconds: number;
  /** Runs one second after the children have shown 0. */
  onZero: () => void;
  children: (remaining: number) => ReactNode;
}

export function Countdown({ seconds, onZero, children }: CountdownProps) {
  const [remaining, setRemaining] = useState(seconds);
  // A pending timer outlasts renders, so it finds the newest callback here, not the one it started
  // with.
  const latest = useRef(onZero);
  useEffect(() => {
    latest.current = onZero;
  });
  useEffect(() => {
    const timer = setTimeout(() => {
      if (remaining === 0) latest.current();
      else setRemaining(remaining - 1);
    }, 1000);
    return () => clearTimeout(timer);
  }, [remaining]);
  return children(remaining);
}
