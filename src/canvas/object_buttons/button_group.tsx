import type { FabricObject } from "fabric";
import { useLayoutEffect, useRef, type ReactNode, type RefObject } from "react";

/** The buttons of each object, in the order in which Tab reaches them. */
export type ActionButtonRefs = WeakMap<FabricObject, HTMLElement[]>;

interface GroupProps {
  object: FabricObject;
  buttonRefs?: RefObject<ActionButtonRefs>;
  children: ReactNode;
}

/** Tells the keyboard which buttons an object has. */
export function ButtonGroup({ object, buttonRefs, children }: GroupProps) {
  const group = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const refs = buttonRefs?.current;
    refs?.set(object, [...group.current!.querySelectorAll<HTMLElement>("[data-testid]")]);
    return () => void refs?.delete(object);
  });
  return (
    <div ref={group} style={{ display: "contents" }}>
      {children}
    </div>
  );
}
