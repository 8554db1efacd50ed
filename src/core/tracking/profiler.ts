/*
 * Keeps one transaction for the whole module, to which components add their spans while it is
 * active. A component looks for it only when first drawn, so the profiler must be started before
 * that.
 */
import { useEffect, useState } from "react";
import { flagStore } from "../flags/flag_store";
import type { Span, Transaction } from "./performance_traces";

const REACT_MOUNT_OP = "ui.react.mount";
const REACT_RENDER_OP = "ui.react.render";

let profilerTransaction: Transaction | undefined;

/** What components trace from now on belongs to this transaction. */
export function startProfiler(transaction: Transaction): void {
  stopProfiler();
  profilerTransaction = transaction;
}

export function stopProfiler(): void {
  profilerTransaction?.finish();
  profilerTransaction = undefined;
}

export function getActiveTransaction(): Transaction | undefined {
  return profilerTransaction;
}

/** Traces how long the component took to appear and how long it stayed. */
export function useProfiler(name: string, { disabled = true, hasRenderSpan = true } = {}): void {
  const [mountSpan] = useState((): Span | undefined => {
    // The flag is asked only when `disabled` is true, as it is by default; `disabled: false`
    // traces without it.
    const isOn = !disabled || flagStore.variation("messaging-gc-enable-profiler");
    return isOn ? profilerTransaction?.startChild(REACT_MOUNT_OP, `<${name}>`) : undefined;
  });
  useEffect(() => {
    if (!mountSpan) return undefined;
    mountSpan.finish();
    // Hangs below the mount span and ends when the component goes.
    const renderSpan = hasRenderSpan ? mountSpan.startChild(REACT_RENDER_OP, `<${name}>`) : undefined;
    return () => renderSpan?.finish();
  }, [mountSpan, hasRenderSpan, name]);
}
