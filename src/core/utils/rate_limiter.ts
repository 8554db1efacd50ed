interface WaitingCall<Arguments, Result> {
  arguments: Arguments;
  resolve(result: Result): void;
  reject(reason: unknown): void;
}

/**
 * Queues the calls of a function: one runs at a time, each at least `delay` milliseconds after the one before has
 * ended. A failing call is tried again after ever longer pauses until it has had all its attempts.
 */
export function rateLimiter<Arguments extends unknown[], Result>(
  call: (...args: Arguments) => Promise<Result>,
  delay: number,
  maximumAttempts = 0,
): (...args: Arguments) => Promise<Result> {
  const queue: WaitingCall<Arguments, Result>[] = [];
  let isBusy = false;
  let failures = 0;
  let currentDelay = delay;

  function startOver(): void {
    queue.shift();
    failures = 0;
    currentDelay = delay;
  }

  async function pump(): Promise<void> {
    const [head] = queue;
    if (!head || isBusy) return;
    isBusy = true;
    try {
      const result = await call(...head.arguments);
      startOver();
      head.resolve(result);
    } catch (error) {
      failures++;
      currentDelay *= 2;
      if (failures >= maximumAttempts) {
        startOver();
        head.reject(error);
      }
    }
    setTimeout(() => {
      isBusy = false;
      void pump();
    }, currentDelay);
  }

  return (...args) =>
    new Promise((resolve, reject) => {
      queue.push({ arguments: args, resolve, reject });
      void pump();
    });
}
