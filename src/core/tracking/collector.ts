interface OutsideService {
  url: string;
  key: string;
}

const LONGEST_MS = 30_000;

/** Hands records to an outside service, in the background. Without an address it stays silent. */
export class Collector {
  constructor(private readonly service: OutsideService) {}

  get isOn(): boolean {
    return this.service.url !== "";
  }

  send(kind: string, record: unknown): void {
    void this.deliver(kind, record, { outlivesPage: true });
  }

  /** Tells whether it has arrived. What takes too long is given up, or a broken line would heap up all that follows. */
  async deliver(kind: string, record: unknown, { outlivesPage = false } = {}): Promise<boolean> {
    if (!this.isOn) return false;
    const body = JSON.stringify(record);
    try {
      const { ok } = await fetch(`${this.service.url}/${kind}`, {
        method: "POST",
        headers: { "content-type": "application/json", "x-api-key": this.service.key },
        body,
        credentials: "omit",
        // Lets the last records of a page out, but browsers take only small ones so.
        keepalive: outlivesPage && body.length < 50_000,
        signal: AbortSignal.timeout(LONGEST_MS),
      });
      return ok;
    } catch {
      return false;
    }
  }
}
