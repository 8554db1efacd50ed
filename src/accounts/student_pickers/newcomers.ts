import { pause } from "../../core/network/pause";
import type { StudentRecord } from "../../core/records/class_info";
import type { Loaded } from "../../core/store/loaded";

const ASK_MS = 20_000;

interface Newcomers {
  students: Loaded<readonly StudentRecord[]>;
  ask: () => Promise<readonly StudentRecord[]>;
  /** Names stand in the list, and more are about to. */
  beforeGrowth: () => void;
  signal: AbortSignal;
}

/**
 * A child whom the teacher has just added stands before the list, and would never find their name there. Children are about to
 * press others: so it comes behind them, and those who have gone or are called otherwise stay as they are.
 */
export async function takeInNewcomers({ students, ask, beforeGrowth, signal }: Newcomers): Promise<void> {
  while (!signal.aborted) {
    await pause(ASK_MS, signal);
    if (signal.aborted || document.hidden || !students.value) continue;
    // Nobody has asked for this, so nobody hears that it failed.
    const all = await ask().catch(() => []);
    const known = new Set(students.value.map(({ person_id }) => person_id));
    const newcomers = all.filter(({ person_id }) => !known.has(person_id));
    if (signal.aborted || !newcomers.length) continue;
    if (known.size) beforeGrowth();
    students.value = [...students.value, ...newcomers];
  }
}

/** Dialogs are centred, so all names would move up when one is added. In another window everything moves anyway. */
export function keepTop(paper: HTMLElement): void {
  const top = `${paper.offsetTop}px`;
  paper.style.cssText = `align-self: start; margin-top: ${top}; max-height: calc(var(--windowHeight) - ${top} - 16px)`;
  addEventListener("resize", () => (paper.style.cssText = ""), { once: true });
}
