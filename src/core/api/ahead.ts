import { transfer } from "./transfer";

/** A path and its parameters. */
export type Question = readonly [path: string, params?: object];

/** Milliseconds. Whoever asks later wants to know what is so by then. */
const FRESH_FOR = 10_000;

type Reply = ReturnType<typeof transfer>;
/** By the whole address, and the token in whose name it was asked. */
const replies = new Map<string, Reply>();

/** Asks what the page will want to know a moment later. The first who asks the same in the same name gets this reply. */
export function askAhead(address: string, authorization: string): void {
  const init = { method: "GET", headers: { authorization } };
  const key = keyOf(address, init);
  const reply = transfer(address, init);
  // Nobody may ever want it.
  reply.catch(() => {});
  replies.set(key, reply);
  setTimeout(() => replies.delete(key), FRESH_FOR);
}

/** Somebody changes something: what was asked before that may be old by now. */
export const forgetReplies = (): void => replies.clear();

export function takeReply(address: string, init: RequestInit): Reply | undefined {
  if (init.method !== "GET" || !replies.size) return undefined;
  const key = keyOf(address, init);
  const reply = replies.get(key);
  replies.delete(key);
  return reply;
}

function keyOf(address: string, { headers }: RequestInit): string {
  return `${new Headers(headers).get("authorization")} ${address}`;
}
