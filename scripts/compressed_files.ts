import { readdir, readFile, writeFile } from "node:fs/promises";
import { join, resolve } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";
import type { Plugin } from "vite";

/** What shrinks by much. Fonts and most pictures are compressed already. */
const COMPRESSIBLE = /\.(js|mjs|css|html|svg|wasm)$/;
/** Bytes that travel in one packet anyway. */
const TOO_SMALL = 1000;

/** The scripts that every visitor waits for. */
const FIRST_SCRIPTS = /index-[^/]*\.js$/;
/** A fifteenth less than the usual one, in two seconds for the whole page. The best takes twice as long again. */
const QUALITY = 10;
const BEST_QUALITY = 11;

/** Lays each file compressed beside itself, so that the service needn't do so at every request. */
export function compressedFiles(): Plugin {
  let folder: string;
  return {
    name: "compressed files",
    apply: "build",
    configResolved({ root, build }) {
      folder = resolve(root, build.outDir);
    },
    async writeBundle() {
      const files = await readdir(folder, { recursive: true });
      await Promise.all(
        files.filter((file) => COMPRESSIBLE.test(file)).map((file) => compress(join(folder, file))),
      );
    },
  };
}

async function compress(file: string): Promise<void> {
  const content = await readFile(file);
  if (content.length < TOO_SMALL) return;
  const quality = FIRST_SCRIPTS.test(file) ? BEST_QUALITY : QUALITY;
  const params = { [constants.BROTLI_PARAM_QUALITY]: quality };
  await Promise.all([
    writeFile(`${file}.br`, await promisify(brotliCompress)(content, { params })),
    writeFile(`${file}.gz`, await promisify(gzip)(content)),
  ]);
}
