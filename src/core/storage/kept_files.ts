import { allOf, Database } from "./database";
import { takeOut } from "./file_bytes";

const FILES = "files";
const database = new Database("kivora-unfinished-files", [FILES]);

/** On a slow tablet they wait behind a film that is still being stored. */
const PATIENCE_MS = 30_000;

/** Stands for a file in a piece of work that is stored anew with each change. */
export interface KeptFile {
  /** The names of its parts. */
  keptParts: string[];
  type: string;
  /** Of a file that somebody has chosen. */
  name?: string;
}

const partsOf = new WeakMap<Blob, readonly Blob[]>();
const names = new WeakMap<Blob, string>();
/** Parts that this page has from the storage. In Safari they end with their record, and so does every copy. */
const readHere = new Set<string>();

/** Tells of what a file is made: of a film that goes on, only the new parts are stored then. */
export function madeOf<Made extends Blob>(parts: readonly Blob[], file: Made): Made {
  partsOf.set(file, parts.flatMap(partsIn));
  return file;
}

const partsIn = (file: Blob): readonly Blob[] => partsOf.get(file) ?? [file];

function nameOf(part: Blob): string {
  const name = names.get(part) ?? crypto.randomUUID();
  names.set(part, name);
  return name;
}

/**
 * The files of unfinished work. Each is stored once, apart from the piece that shows it: strokes never wait for a film, and
 * outlive a page that ends before the film is stored.
 */
class KeptFiles {
  #lastStep: Promise<unknown> = Promise.resolve();

  describe(file: Blob): KeptFile {
    const { type, name } = file as File;
    return { keptParts: partsIn(file).map(nameOf), type, name };
  }

  /** From now on these belong to the piece, and no others. Rejects when one finds no room; the others are there. */
  save(files: readonly Blob[], ...piece: [personId: string, id: string]): Promise<void> {
    return this.#inTurn(async () => {
      const parts = new Map(files.flatMap(partsIn).map((part) => [nameOf(part), part]));
      const [keys] = await database.run(FILES, "readonly", (store) => [store.getAllKeys(allOf(...piece))]);
      const stored = (keys as string[][]).map((key) => key.at(-1)!);
      const unneeded = stored.filter((name) => !parts.has(name) && !readHere.has(name));
      if (unneeded.length) {
        await database.run(FILES, "readwrite", (store) =>
          unneeded.map((name) => store.delete([...piece, name])),
        );
      }
      const added = [...parts].filter(([name]) => !stored.includes(name));
      const failures: unknown[] = [];
      for (const [name, part] of added) {
        await put(part, [...piece, name]).catch((error: unknown) => failures.push(error));
      }
      if (failures.length) throw failures[0];
    });
  }

  /** Answers what finds each file again. Of a film that wasn't stored whole there is its beginning. */
  async read(...piece: [personId: string, id: string]): Promise<(file: KeptFile) => Blob | undefined> {
    const parts = await database.readAll(FILES, allOf(...piece), PATIENCE_MS);
    const stored = new Map(
      parts.map(([key, part]) => [(key as string[]).at(-1), part as Blob | ArrayBuffer]),
    );
    return ({ keptParts, type, name }) => {
      const end = keptParts.findIndex((part) => !stored.has(part));
      const parts = keptParts.slice(0, end < 0 ? undefined : end).map((partName) => {
        const part = new Blob([stored.get(partName)!]);
        // Who goes on with the work doesn't store it again.
        names.set(part, partName);
        readHere.add(partName);
        return part;
      });
      if (!parts.length) return undefined;
      return madeOf(parts, name === undefined ? new Blob(parts, { type }) : new File(parts, name, { type }));
    };
  }

  /** Whatever has files here. */
  async findPieces(): Promise<[personId: string, id: string][]> {
    const [keys] = await database.run(FILES, "readonly", (store) => [store.getAllKeys()]);
    const pieces = new Map(
      (keys as [string, string][]).map(([personId, id]) => [`${personId} ${id}`, [personId, id]]),
    );
    return [...pieces.values()] as [string, string][];
  }

  /** Of one piece, or all of theirs. */
  async forget(...place: [personId: string, id?: string]): Promise<void> {
    await this.#inTurn(() =>
      database.run(FILES, "readwrite", (store) => [store.delete(allOf(...(place as string[])))]),
    );
  }

  #inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
    const result = this.#lastStep.then(step);
    this.#lastStep = result.catch(() => {});
    return result;
  }
}

export const keptFiles = new KeptFiles();

async function put(part: Blob, key: string[]): Promise<void> {
  const write = (value: unknown) => database.run(FILES, "readwrite", (store) => [store.put(value, key)]);
  try {
    await write(readHere.has(nameOf(part)) ? await takeOut(part) : part);
  } catch (error) {
    if ((error as Error).name === "QuotaExceededError") throw error;
    // Safari's private tabs refuse files.
    await write(await part.arrayBuffer());
  }
}
