/**
 * Undo and redo as a value: every change gives a new stack, the old one stays as it was.
 *
 * With a `maxSize` that many steps back are allowed. Older entries are only marked as out of reach, and the older half
 * is dropped once in `maxSize` pushes.
 */
export class HistoryStack<T> {
  private constructor(
    readonly _array: readonly T[],
    readonly _cursor: number,
    readonly _maxSize: number | undefined,
    /** The lowest position from which one more step back is allowed. */
    readonly _maxStart = 0,
  ) {}

  static fromElement<T>(element: T, maxSize?: number): HistoryStack<T> {
    return HistoryStack.fromArray([element], maxSize);
  }

  static fromArray<T>(entries: readonly T[], maxSize?: number): HistoryStack<T> {
    return new HistoryStack([...entries], entries.length - 1, maxSize);
  }

  current(): T | undefined {
    return this._array[this._cursor];
  }

  push(entry: T): HistoryStack<T> {
    const length = this._array.length;
    const next = this._cursor + 1;
    const maxSize = this._maxSize;

    if (maxSize && next === length && next === 2 * maxSize) {
      return new HistoryStack([...this._array.slice(maxSize), entry], maxSize, maxSize);
    }
    const maxStart = maxSize && next === length && next >= maxSize ? length - maxSize + 1 : this._maxStart;
    return new HistoryStack([...this._array.slice(0, next), entry], next, maxSize, maxStart);
  }

  canGoForward(): boolean {
    return this._cursor < this._array.length - 1;
  }

  canGoBackward(): boolean {
    return this._cursor > 0 && (!this._maxSize || this._cursor >= this._maxStart);
  }

  forward(): HistoryStack<T> {
    return this.#at(Math.min(this._cursor + 1, this._array.length - 1));
  }

  backward(): HistoryStack<T> {
    return this.#at(this.isEmpty() ? -1 : Math.max(this._cursor - 1, 0));
  }

  isEmpty(): boolean {
    return this._array.length === 0;
  }

  /** All stored entries, also those that are out of reach. */
  length(): number {
    return this._array.length;
  }

  #at(cursor: number): HistoryStack<T> {
    return new HistoryStack(this._array, cursor, this._maxSize, this._maxStart);
  }
}
