import type { CDPSession } from "playwright-core";

const SLOWDOWN = 4;

interface TraceEvent {
  name: string;
  tid: number;
  /** Microseconds on the clock, and of the processor's time. */
  ts: number;
  dur: number;
  tts: number;
  tdur: number;
}

/**
 * Answers how long a four times slower processor would work, each time the page marks a start and then that it "draws",
 * until the frame is painted. A page that is really slowed down also counts what other programs take of the machine; the
 * processor's own time doesn't.
 */
export async function timeFrames(devTools: CDPSession, work: () => Promise<void>): Promise<number[]> {
  const events: TraceEvent[] = [];
  const collect = ({ value }: { value: object[] }) => void events.push(...(value as TraceEvent[]));
  devTools.on("Tracing.dataCollected", collect);
  const includedCategories = ["toplevel", "blink.user_timing"];
  await devTools.send("Tracing.start", { traceConfig: { includedCategories } });
  await work();
  const isComplete = new Promise((resolve) => devTools.once("Tracing.tracingComplete", resolve));
  await devTools.send("Tracing.end");
  await isComplete;
  devTools.off("Tracing.dataCollected", collect);
  const named = (name: string) => events.filter((event) => event.name === name).sort((a, b) => a.ts - b.ts);
  const starts = named("starts");
  const tasks = named("ThreadControllerImpl::RunTask").filter(({ tid }) => tid === starts[0]!.tid);
  return named("draws").map(({ ts }, index) => {
    // Styles, layout and painting follow in the same task.
    const frame = tasks.findLast((task) => task.ts <= ts && ts <= task.ts + task.dur)!;
    return ((frame.tts + frame.tdur - starts[index]!.tts) / 1000) * SLOWDOWN;
  });
}
