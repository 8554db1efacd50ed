/** A promise that is settled from outside. */
export class Deferred<Value = void> {
  resolve!: (value: Value) => void;
  reject!: (reason?: unknown) => void;
  readonly promise = new Promise<Value>((resolve, reject) => Object.assign(this, { resolve, reject }));
}
