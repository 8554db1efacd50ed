/*
 * Keeps an open flag, false at first, with callbacks that stay identical between renders.
 */
import { useCallback, useState } from "react";

export function useOpenClose() {
  const [isOpen, setIsOpen] = useState(false);
  const open = useCallback(() => setIsOpen(true), []);
  const close = useCallback(() => setIsOpen(false), []);
  return { isOpen, open, close };
}
