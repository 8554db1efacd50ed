import { type Client, createClient } from "graphql-ws";
import { noteLostReply } from "../network/lost_line";
import { pause } from "../network/pause";
import type { ConnectionIdentity } from "./graphql_client";

const CONNECTION_LIMIT_MS = 10_000;
const FIRST_DELAY_MS = 5_000;
const LONGEST_DELAY_MS = 60_000;

/** Gateways in front of the service drop connections with these words, outside the protocol. */
const GATEWAY_WARNINGS: Record<string, string | undefined> = {
  "Endpoint request timed out": "Received ApiGateway 504 timeout message, ignoring",
  "Internal server error": "Received Internal server error (most likely throttled)",
};

/** With this the service ends the connections of a sign-in that has ended, and refuses new ones. */
const FORBIDDEN = 4403;

/** Speaks the protocol of subscriptions. `onSocket` hears of each connection, and of its end. */
export function createSocketClient(
  url: string,
  identify: () => ConnectionIdentity,
  onSocket: (socket: WebSocket | undefined, isRefused?: boolean) => void,
): Client {
  let retryCount = 0;
  let connectionLimit: ReturnType<typeof setTimeout>;
  const client: Client = createClient({
    url,
    webSocketImpl: createSocketClass(() => client.terminate()),
    connectionParams: () => ({ retryCount, ...identify() }),
    retryAttempts: Infinity,
    shouldRetry: () => true,
    retryWait: async (retries) => {
      retryCount = retries + 1;
      noteLostReply();
      await pause(getReconnectionDelay(retries));
    },
    on: {
      connecting: () => {
        connectionLimit = setTimeout(() => client.terminate(), CONNECTION_LIMIT_MS);
      },
      connected: (socket) => {
        clearTimeout(connectionLimit);
        retryCount = 0;
        onSocket(socket as WebSocket);
      },
      closed: (event) => {
        clearTimeout(connectionLimit);
        onSocket(undefined, (event as CloseEvent).code === FORBIDDEN);
      },
    },
  });
  return client;
}

/** Longer from time to time, and by chance, so that a service that comes back isn't overrun. */
export function getReconnectionDelay(retries: number, random = Math.random()): number {
  const delay = Math.min(FIRST_DELAY_MS * 1.5 ** retries, LONGEST_DELAY_MS);
  return delay * (0.5 + random);
}

/** A socket that asks for no subprotocol, and keeps from the protocol whatever isn't part of it. */
function createSocketClass(terminate: () => void): typeof WebSocket {
  return class extends WebSocket {
    constructor(url: string | URL) {
      super(url);
      // Added before any other listener: one such message would end all subscriptions for good.
      this.addEventListener("message", (event: MessageEvent<string>) => {
        const message = parse(event.data);
        if (message?.type) return;
        event.stopImmediatePropagation();
        const warning = GATEWAY_WARNINGS[message?.message ?? ""];
        if (!warning) throw new Error(`Unknown message on the GraphQL socket: ${event.data}`);
        console.warn(warning);
        terminate();
      });
    }
  };
}

function parse(text: string): { type?: string; message?: string } | null {
  try {
    return JSON.parse(text) as { type?: string; message?: string } | null;
  } catch {
    return null;
  }
}
