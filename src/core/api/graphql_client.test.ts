/*
 * Checks GraphqlClient from its first subscription to its close, over real sockets. One case
 * listens to the service of a test page; another uses a small server of its own that records what
 * each connection says and can send what a gateway would. The client asks for the identity at each
 * connection, so the cases change the token in between and look at which one arrives. The waits
 * between reconnections are checked as plain numbers.
 */
import { once } from "node:events";
import { when } from "mobx";
import { afterEach, expect, test, vi } from "vitest";
import { type WebSocket as ServiceSocket, WebSocketServer } from "ws";
import { addMessage } from "../../../service/messaging/messages";
import { DEMO } from "../../../service/people/demo";
import { startTestPage } from "../store/test_page";

/**
 * The client is imported only after the page has started; static imports would be evaluated before
 * it.
 */
const kivora = await startTestPage();
const { GraphqlClient } = await import("./graphql_client");
const { getReconnectionDelay } = await import("./graphql_socket");

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("subscriptions hear the service through a socket that is there only for them", async () => {
  const authToken = kivora.as(DEMO.teacher).token;
  // Replacing "http" also makes "wss" of "https".
  const client = new GraphqlClient(`${kivora.url.replace("http", "ws")}/ws`, () => ({ authToken }));
  expect(client.isConnected).toBe(false);
  const hear = vi.fn<(data: unknown) => void>();
  const end = client.subscribe(
    {
      query: `subscription ($personId: PersonID!) {
        newMessages(input: { personId: $personId }) { ... on NewMessage { message { content } } } }`,
      variables: { personId: DEMO.teacher },
    },
    { next: hear },
  );
  await when(() => client.isConnected);
  // The subscription itself follows the connection.
  const greet = () => {
    // The poll calls this until a message is heard, so several may be sent, each with an id of its
    // own.
    const tempId = String(Math.random());
    addMessage(kivora.service, {
      conversationId: "conv.bean-plants",
      authorId: DEMO.family,
      content: "Hello",
      tempId,
    });
    return hear;
  };
  await expect.poll(greet).toHaveBeenCalledWith({ newMessages: { message: { content: "Hello" } } });
  end();
  // It was the only subscription, so the socket closes with it.
  await when(() => !client.isConnected);
});

/** Speaks just enough of the protocol, and can misbehave. */
async function startSocketServer() {
  // Port 0 has the system choose a free one, which is known only once the server listens.
  const server = new WebSocketServer({ port: 0, host: "127.0.0.1" });
  const connections: { socket: ServiceSocket; parameters: unknown; subscriptions: number }[] = [];
  server.on("connection", (socket, request) => {
    expect(request.headers["sec-websocket-protocol"]).toBeUndefined();
    const connection = { socket, parameters: undefined as unknown, subscriptions: 0 };
    socket.on("message", (data) => {
      const { type, payload } = JSON.parse(String(data as Buffer)) as { type: string; payload: unknown };
      if (type === "subscribe") connection.subscriptions++;
      if (type !== "connection_init") return;
      connection.parameters = payload;
      // Listed only after its greeting, so an index counts connections that got that far, and
      // their parameters are already there.
      connections.push(connection);
      socket.send(JSON.stringify({ type: "connection_ack" }));
    });
  });
  await once(server, "listening");
  const { port } = server.address() as { port: number };
  return { connections, url: `ws://127.0.0.1:${port}/ws`, close: () => server.close() };
}

const subscription = { query: "subscription { a }" };

test("subscriptions outlive what gateways do, and end when somebody else signs in", async () => {
  // Only these timers are faked, and they also move along with real time, so what isn't advanced
  // by hand still fires while the sockets do their work.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const server = await startSocketServer();
  let authToken = "first";
  const client = new GraphqlClient(server.url, () => ({ authToken }));
  client.subscribe(subscription, { next: () => {} });
  await expect.poll(() => server.connections[0]?.subscriptions).toBe(1);
  expect(server.connections[0]!.parameters).toEqual({ retryCount: 0, authToken: "first" });

  // Changed before the drop, so that the next connection shows whether the token is read anew.
  authToken = "renewed";
  server.connections[0]!.socket.send(JSON.stringify({ message: "Endpoint request timed out" }));
  await when(() => !client.isConnected);
  expect(warn).toHaveBeenCalledWith("Received ApiGateway 504 timeout message, ignoring");
  // The longest wait at zero retries, whatever the random part adds; the last test has the range.
  await vi.advanceTimersByTimeAsync(7500);
  await expect.poll(() => server.connections[1]?.subscriptions).toBe(1);
  expect(server.connections[1]!.parameters).toEqual({ retryCount: 1, authToken: "renewed" });

  client.close();
  // True without waiting, because close clears the state itself and ignores later events of the
  // old client.
  expect(client.isConnected).toBe(false);
  authToken = "second";
  client.subscribe(subscription, { next: () => {} });
  await expect.poll(() => server.connections[2]?.subscriptions).toBe(1);
  // A new client counts its retries from 0, and the single subscription shows that the closed one
  // wasn't taken along.
  expect(server.connections[2]!.parameters).toEqual({ retryCount: 0, authToken: "second" });
  client.close();
  server.close();
});

test("a service that is down is asked less and less often", () => {
  // Random parts of 0 and 1 give both ends of the range: half and one and a half times 5000 ms at
  // first, the same around 60,000 ms after 20 retries.
  const range = (retries: number) => [0, 1].map((random) => getReconnectionDelay(retries, random));
  expect(range(0)).toEqual([2500, 7500]);
  expect(range(20)).toEqual([30_000, 90_000]);
});
