// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { flagStore } from "../flags/flag_store";
import { Trace } from "./performance_traces";
import { startProfiler, stopProfiler, withProfiler } from "./render_profiler";

test("a profiled component tells when it came, what changed it and when it went", async () => {
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  // With the flag off, `startProfiler` would open no trace and there would be nothing to add
  // children to.
  vi.spyOn(flagStore, "isOn").mockReturnValue(true);
  // Only watches: the real method still runs, so the results below are real traces.
  const begun = vi.spyOn(Trace.prototype, "startChild");
  startProfiler("perf_trace");
  function Row({ name }: { name: string; size: number }) {
    return name;
  }
  const Profiled = withProfiler(Row, { disabled: false });
  // Without `disabled: false` a component stays untraced, so this one must add no calls to the
  // list below.
  const Quiet = withProfiler(Row);
  expect(Profiled.displayName).toBe("profiler(Row)");
  const root = createRoot(document.createElement("div"));
  const draw = (name: string) =>
    act(async () =>
      root.render(
        <>
          <Profiled name={name} size={1} />
          <Quiet name={name} size={1} />
        </>,
      ),
    );
  await draw("Ana");
  // Only `name` differs from the first drawing; `size` stays 1 and so must be missing from
  // `changedProps`.
  await draw("Ben");
  await act(async () => root.unmount());
  stopProfiler();
  expect(begun.mock.calls).toEqual([
    ["ui.react.mount", "<Row>"],
    ["ui.react.render", "<Row>"],
    ["ui.react.update", "<Row>", { changedProps: ["name"] }],
  ]);
  const traces = begun.mock.results.map(({ value }) => value as Trace);
  // The "ui.react.render" trace ends only on unmounting, which is why the root is taken down
  // first.
  expect(traces.every(({ end }) => end !== undefined)).toBe(true);
});
