import { once } from "node:events";
import type { Worker } from "node:worker_threads";
import { lanes } from "./lanes";

/** Threads that each answer one question at a time. They are kept, as it takes longer to start one than to answer. */
export class Threads<Question, Answer> {
  readonly #idle: Worker[] = [];
  readonly #inTurn: ReturnType<typeof lanes>;

  constructor(
    most: number,
    private readonly start: () => Worker,
  ) {
    this.#inTurn = lanes(most);
  }

  ask(question: Question): Promise<Answer> {
    return this.#inTurn(undefined, async () => {
      const thread = this.#idle.pop() ?? this.start();
      thread.ref();
      thread.postMessage(question);
      // One that fails ends with that.
      const [answer] = (await once(thread, "message")) as [Answer];
      // An idle one keeps nobody from ending the service.
      thread.unref();
      this.#idle.push(thread);
      return answer;
    });
  }
}
