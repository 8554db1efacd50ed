const NETWORK = /^(\d{1,3})\.(\d{1,3})\.(\d{1,3})\.(\d{1,3})\/(\d{1,2})$/;

/** "10.0.0.0/8": a range of addresses. */
export function isNetwork(text: string): boolean {
  const parts = NETWORK.exec(text)?.slice(1).map(Number);
  return parts !== undefined && parts.slice(0, 4).every((part) => part < 256) && parts[4]! <= 32;
}

/** As somebody typed them, without blanks and empty places. */
export function readNetworks(text: string): string[] {
  return text.replace(/\s/g, "").split(",").filter(Boolean);
}
