import { useEffect, useState } from "react";
import { flagStore } from "../flags/flag_store";
import { Trace } from "./performance_traces";

let active: Trace | undefined;

/** What profiled components take to be drawn joins this trace, until it ends or another takes its place. */
export function startProfiler(name: string): void {
  stopProfiler();
  if (flagStore.isOn("messaging-gc-enable-profiler")) active = new Trace("profile", name);
}

export function stopProfiler(): void {
  active?.finish();
  active = undefined;
}

/** Notes how long the component took to appear, and how long it stayed. */
export function useProfiler(component: string): void {
  const [mount] = useState(() => active?.startChild("ui.react.mount", `<${component}>`));
  useEffect(() => {
    if (!mount) return undefined;
    mount.finish();
    const shown = mount.startChild("ui.react.render", `<${component}>`);
    return () => shown.finish();
  }, [mount, component]);
}
