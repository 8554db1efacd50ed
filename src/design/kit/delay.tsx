import { useEffect, useState, type ReactNode } from "react";

interface DelayProps {
  /** Milliseconds. */
  delay: number;
  children: ReactNode;
}

/** Draws its children a while after it has appeared: for spinners that a quick answer makes needless. */
export function Delay({ delay, children }: DelayProps) {
  const [hasPassed, setHasPassed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasPassed(true), delay);
    return () => clearTimeout(timer);
  }, [delay]);
  return hasPassed && children;
}
