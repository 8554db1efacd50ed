interface OutsideService {
  url: string;
  key: string;
}

/** Hands records to an outside service, in the background. Without an address it stays silent. */
export class Collector {
  constructor(private readonly service: OutsideService) {}

  get isOn(): boolean {
    return this.service.url !== "";
  }

  send(kind: string, record: unknown): void {
    if (!this.isOn) return;
    const body = JSON.stringify(record);
    void fetch(`${this.service.url}/${kind}`, {
      method: "POST",
      headers: { "content-type": "application/json", "x-api-key": this.service.key },
      body,
      credentials: "omit",
      // Lets the last records of a page out, but browsers take only small ones so.
      keepalive: body.length < 50_000,
    }).catch(() => {});
  }
}
