type Sender = string | symbol | undefined;

interface Turn {
  sender: Sender;
  what?: string;
  begin(): void;
  result: Promise<unknown>;
}

/**
 * Lets only so much work of a kind go on at once. Of each sender one thing at a time is done, or `most`, in order. Whoever had
 * their last turn longest ago goes first, and among those who had none yet whoever came last: so others hardly wait for somebody
 * who sends hundreds. What names no sender stands for itself. When a sender asks for `what` is still waiting, it is done once for
 * both.
 */
export function lanes(
  free: number,
  most = 1,
): <Result>(sender: Sender, work: () => Promise<Result>, what?: string) => Promise<Result> {
  const waiting: Turn[] = [];
  const served: Sender[] = [];
  /** Since when anybody waits. */
  const lastTurns = new Map<Sender, number>();
  let count = 0;
  const mayBegin = ({ sender }: Turn) =>
    sender === undefined || served.filter((one) => one === sender).length < most;
  const lastTurn = ({ sender }: Turn) => (sender === undefined ? 0 : (lastTurns.get(sender) ?? 0));
  const beginNext = () => {
    if (!waiting.length) lastTurns.clear();
    const ready = free ? waiting.filter(mayBegin) : [];
    if (!ready.length) return;
    const first = ready.reduce((one, other) => (lastTurn(other) <= lastTurn(one) ? other : one));
    const { sender } = first;
    const next = sender === undefined ? first : waiting.find((turn) => turn.sender === sender)!;
    waiting.splice(waiting.lastIndexOf(next), 1);
    served.push(sender);
    lastTurns.set(sender, ++count);
    free--;
    next.begin();
  };
  return <Result>(sender: Sender, work: () => Promise<Result>, what?: string) => {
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
