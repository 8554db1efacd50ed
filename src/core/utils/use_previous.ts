import { useEffect, useRef } from "react";

/** The value that the component was given when it was drawn before. */
export function usePrevious<Value>(value: Value): Value | undefined {
  const previous = useRef<Value>(undefined);
  useEffect(() => {
    previous.current = value;
  });
  // oxlint-disable-next-line react/refs -- what the last drawing left there is the very answer
  return previous.current;
}
