interface Turn {
  sender?: string;
  begin(): void;
}

/**
 * Lets only so much heavy work of a kind go on at once. Of each sender one thing at a time is done, in order, and whoever
 * came last goes first: so others hardly wait for somebody who sends hundreds. What names no sender stands for itself.
 */
export function lanes(
  free: number,
): <Result>(sender: string | undefined, work: () => Promise<Result>) => Promise<Result> {
  const waiting: Turn[] = [];
  const served = new Set<string | undefined>();
  const isServed = ({ sender }: Turn) => sender !== undefined && served.has(sender);
  const beginNext = () => {
    const latest = free ? waiting.findLast((turn) => !isServed(turn)) : undefined;
    if (!latest) return;
    const { sender } = latest;
    const next = sender === undefined ? latest : waiting.find((turn) => turn.sender === sender)!;
    waiting.splice(waiting.lastIndexOf(next), 1);
    served.add(sender);
    free--;
    next.begin();
  };
  return async (sender, work) => {
    await new Promise<void>((begin) => {
      waiting.push({ sender, begin });
      beginNext();
    });
    try {
      return await work();
    } finally {
      free++;
      served.delete(sender);
      beginNext();
    }
  };
}
