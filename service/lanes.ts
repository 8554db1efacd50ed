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
  let turns = 0;
  const mayBegin = ({ sender }: Turn) => {
    if (sender === undefined) return true;
    let own = 0;
    for (const one of served) if (one === sender) own++;
    return own < most;
  };
  const lastTurn = ({ sender }: Turn) => (sender === undefined ? 0 : (lastTurns.get(sender) ?? 0));
  const beginNext = () => {
    if (!waiting.length) lastTurns.clear();
    if (!free) return;
    let first: Turn | undefined;
    // Thousands may wait, such as a school that signs in.
    for (const turn of waiting) {
      if (mayBegin(turn) && (!first || lastTurn(turn) <= lastTurn(first))) first = turn;
    }
    if (!first) return;
    const { sender } = first;
    const next = sender === undefined ? first : waiting.find((turn) => turn.sender === sender)!;
    waiting.splice(waiting.lastIndexOf(next), 1);
    served.push(sender);
    lastTurns.set(sender, ++turns);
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
