/** Stands for a file. */
interface FileBytes {
  fileBytes: ArrayBuffer;
  type: string;
  /** Of a file that somebody has chosen. */
  name?: string;
}

/** A copy with the bytes of all files in their place; none where there is no file. */
export async function filesToBytes(work: unknown): Promise<unknown> {
  const reading: ReturnType<typeof read>[] = [];
  replaceIn(work, (part) => {
    if (part instanceof Blob) reading.push(read(part));
    return undefined;
  });
  if (!reading.length) return undefined;
  const bytes = new Map<object, FileBytes | undefined>(await Promise.all(reading));
  return replaceIn(work, (part) => bytes.get(part));
}

export const bytesToFiles = (work: unknown): unknown =>
  replaceIn(work, (part) => ("fileBytes" in part ? toFile(part as FileBytes) : undefined));

/**
 * What was read from the storage, with files of the page's own: in Safari those of a record end with it, also when it is only
 * written again, and all copies with them.
 */
export const takeOut = async (work: unknown): Promise<unknown> =>
  bytesToFiles((await filesToBytes(work)) ?? work);

/** One that has ended so stays as it is: the others are there. */
async function read(file: Blob): Promise<[Blob, FileBytes | undefined]> {
  const { type, name } = file as File;
  const fileBytes = await file.arrayBuffer().catch(() => undefined);
  return [file, fileBytes && { fileBytes, type, name }];
}

const toFile = ({ fileBytes, type, name }: FileBytes): Blob =>
  name === undefined ? new Blob([fileBytes], { type }) : new File([fileBytes], name, { type });

function replaceIn(value: unknown, replacementOf: (part: object) => object | undefined): unknown {
  if (typeof value !== "object" || value === null) return value;
  const replacement = replacementOf(value);
  if (replacement) return replacement;
  if (Array.isArray(value)) return value.map((part) => replaceIn(part, replacementOf));
  if (Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, part]) => [name, replaceIn(part, replacementOf)]),
  );
}
