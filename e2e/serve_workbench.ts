import { once } from "node:events";
import { symlink } from "node:fs/promises";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { createAdaptorServer } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { Hono } from "hono";
import { buildPiece } from "./build_piece";

/** "/canvas/pens.tsx/" is the page of that piece. It is built when somebody asks for it first, once for all tests. */
export async function serveWorkbench(folder: string, page: string) {
  const builds = new Map<string, Promise<unknown>>();
  async function make(piece: string): Promise<void> {
    await buildPiece(piece, join(folder, piece));
    // Pictures are the same everywhere, and were made with the whole page.
    // Windows allows everybody this kind of link alone.
    await symlink(join(page, "images"), join(folder, piece, "images"), "junction");
  }
  const app = new Hono();
  app.get("/images/*", serveStatic({ root: page }));
  // Only modules are pieces: a page may also ask for addresses of the service, which isn't here.
  app.get("/:group/:name{[^/]+\\.tsx?}/*", async (context, next) => {
    const piece = `${context.req.param("group")}/${context.req.param("name")}`;
    if (!builds.has(piece)) builds.set(piece, make(piece));
    await builds.get(piece);
    await next();
  });
  app.get("/*", serveStatic({ root: folder }));
  const server = createAdaptorServer(app);
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  return { url: `http://localhost:${port}`, stop: () => server.close() };
}
