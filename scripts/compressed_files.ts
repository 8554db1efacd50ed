import { readdir, readFile, writeFile } from "node:fs/promises";
import { join, resolve } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";
import type { Plugin } from "vite";

/** What shrinks by much. Fonts and most pictures are compressed already. */
const COMPRESSIBLE = /\.(js|mjs|css|html|svg|wasm)$/;
/** Bytes that travel in one packet anyway. */
const TOO_SMALL = 1000;

/** A fifteenth less than the usual one, in two seconds for the whole page. The best takes twice as long again. */
const BROTLI = { params: { [constants.BROTLI_PARAM_QUALITY]: 10 } };

/** Lays each file compressed beside itself, so that the service needn't do so at every request. */
export function compressedFiles(): Plugin {
  let folder: string;
  return {
    name: "compressed files",
    apply: "build",
    configResolved({ root, build }) {
      folder = resolve(root, build.outDir);
    },
    async closeBundle() {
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
  await Promise.all([
    writeFile(`${file}.br`, await promisify(brotliCompress)(content, BROTLI)),
    writeFile(`${file}.gz`, await promisify(gzip)(content)),
  ]);
}
