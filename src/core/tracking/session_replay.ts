import { record } from "@rrweb/record";
import { reaction } from "mobx";
import { currentVisit } from "../api/exchange";
import { flagStore } from "../flags/flag_store";
import { queryPreservingHistory } from "../routing/history";
import { maskEvent, NEVER_DRAWN, type ReplayEvent } from "./replay_masks";

export interface ReplayPart {
  user: { id?: string };
  events: ReplayEvent[];
}

type Deliver = (part: ReplayPart, options: { outlivesPage: boolean }) => Promise<boolean>;

const PART_MS = 5000;

/** Follows what the page shows to accounts for which the service asks for it, say because somebody looks for their fault. */
export class SessionReplay {
  #events: ReplayEvent[] = [];
  #visit = currentVisit();
  #stop?: () => void;

  constructor(private readonly deliver: Deliver) {}

  start(): void {
    // Whoever signs in next has flags of their own.
    reaction(isAskedFor, (isAsked) => (isAsked ? this.#begin() : this.#end()), { fireImmediately: true });
    // Begins anew after a gap, when nobody is in the middle of a drawing.
    queryPreservingHistory.listen(() => isAskedFor() && this.#begin());
    setInterval(() => void this.#handOver(), PART_MS);
    window.addEventListener("pagehide", () => void this.#handOver({ outlivesPage: true }));
  }

  #begin(): void {
    if (this.#stop) return;
    this.#visit = currentVisit();
    this.#stop = record<ReplayEvent>({
      emit: (event) => {
        maskEvent(event);
        this.#events.push(event);
      },
      blockSelector: NEVER_DRAWN,
      inlineStylesheet: false,
      slimDOMOptions: "all",
      // A finger's way over the canvas is what it has drawn.
      sampling: { mousemove: false },
      // Nobody is to notice that something is wrong with it.
      errorHandler: () => true,
    });
  }

  #end(): void {
    this.#stop?.();
    this.#stop = undefined;
    void this.#handOver({ outlivesPage: true });
  }

  async #handOver({ outlivesPage = false } = {}): Promise<void> {
    const events = this.#events;
    if (!events.length) return;
    this.#events = [];
    const part = { user: { id: this.#visit.identity.personId }, events };
    if (await this.deliver(part, { outlivesPage })) return;
    // What follows a gap can't be shown.
    this.#stop?.();
    this.#stop = undefined;
    this.#events = [];
  }
}

const isAskedFor = (): boolean => flagStore.flags?.["enable-datadog-rum-replay"] === true;
