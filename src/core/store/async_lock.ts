/** Runs the calls of a function one at a time, in the order in which they were made. */
export function asyncLock<Arguments extends unknown[], Result>(
  run: (...args: Arguments) => Promise<Result>,
): (...args: Arguments) => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve();
  return (...args) => {
    const result = last.then(() => run(...args));
    // A failure is its own caller's affair; the next call goes on.
    last = result.catch(() => {});
    return result;
  };
}
