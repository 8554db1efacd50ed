/*
 * Hands its children to the wrapper when the condition holds, and otherwise returns them bare.
 */
import type { ReactNode } from "react";

interface WrapProps {
  if: boolean;
  wrapper: (children: ReactNode) => ReactNode;
  children?: ReactNode;
}

export function Wrap({ if: isWrapped, wrapper, children }: WrapProps) {
  return isWrapped ? wrapper(children) : children;
}
