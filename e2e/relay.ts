/*
 * Puts a TCP proxy on a free local port between page and service, and hands that port to the
 * service for as long as the relay runs. The two sockets of a connection are piped both ways and
 * end together. Cutting destroys what is open and turns newcomers away until the line is mended.
 */
import { once } from "node:events";
import { connect, createServer, type AddressInfo, type Socket } from "node:net";
import { setPort } from "../service/open_service";
import type { Kivora } from "./kivora";

/** A line between page and service that can be cut. Chromium's own offline mode lets running uploads pass. */
export async function startRelay(kivora: Kivora) {
  const servicePort = Number(new URL(kivora.url).port);
  const sockets = new Set<Socket>();
  let isCut = false;
  const server = createServer((page) => {
    if (isCut) return page.destroy();
    const service = connect(servicePort, "127.0.0.1");
    for (const [from, to] of [
      [page, service],
      [service, page],
    ] as const) {
      sockets.add(from);
      // Without a listener an error on a socket, such as a reset, would be thrown and end the test
      // process.
      from
        .on("error", () => {})
        .on("close", () => {
          sockets.delete(from);
          to.destroy();
        });
      from.pipe(to);
    }
  });
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  setPort(kivora.service, port);
  const cut = () => {
    isCut = true;
    for (const socket of sockets) socket.destroy();
  };
  return {
    url: `http://localhost:${port}`,
    cut,
    mend() {
      isCut = false;
    },
    stop() {
      cut();
      server.close();
      setPort(kivora.service, servicePort);
    },
  };
}
