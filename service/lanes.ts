interface Turn {
  sender?: string;
  what?: string;
  begin(): void;
  result: Promise<unknown>;
}

/**
 * Lets only so much heavy work of a kind go on at once. Of each sender one thing at a time is done, or `most`, in order, and
 * whoever came last goes first: so others hardly wait for somebody who sends hundreds. What names no sender stands for itself.
 * When a sender asks for `what` is still waiting, it is done once for both.
 */
export function lanes(
  free: number,
  most = 1,
): <Result>(sender: string | undefined, work: () => Promise<Result>, what?: string) => Promise<Result> {
  const waiting: Turn[] = [];
  const served: (string | undefined)[] = [];
  const isServed = ({ sender }: Turn) =>
    sender !== undefined && served.filter((one) => one === sender).length >= most;
  const beginNext = () => {
    const latest = free ? waiting.findLast((turn) => !isServed(turn)) : undefined;
    if (!latest) return;
    const { sender } = latest;
    const next = sender === undefined ? latest : waiting.find((turn) => turn.sender === sender)!;
    waiting.splice(waiting.lastIndexOf(next), 1);
    served.push(sender);
    free--;
    next.begin();
  };
  return <Result>(sender: string | undefined, work: () => Promise<Result>, what?: string) => {
    const same = what && waiting.find((turn) => turn.sender === sender && turn.what === what);
    if (same) return same.result as Promise<Result>;
    let begin!: () => void;
    const begun = new Promise<void>((resolve) => (begin = resolve));
    const run = async () => {
      await begun;
      try {
        return await work();
      } finally {
        free++;
        served.splice(served.indexOf(sender), 1);
        beginNext();
      }
    };
    const result = run();
    waiting.push({ sender, what, begin, result });
    beginNext();
    return result;
  };
}
