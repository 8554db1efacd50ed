import type { KeptFile } from "../../core/storage/kept_files";
import type { UnfinishedPost } from "./unfinished_post";

/** In the storage, files lie apart from their drawing, which is stored anew with each change. */
type AnyFile = Blob | KeptFile;

/** Of a drawing. Notes and chosen photos are stored together with theirs. */
export function filesOf(post: UnfinishedPost): AnyFile[] {
  if (post.type !== "canvas") return [];
  const { data, attachment } = post;
  return [...Object.values(data.files ?? {}), data.recording, attachment?.file].filter(
    (file) => file !== undefined,
  );
}

/** A file that comes to nothing is left out. */
export function changeFiles(
  post: UnfinishedPost,
  change: (file: AnyFile) => AnyFile | undefined,
): UnfinishedPost {
  if (post.type !== "canvas") return post;
  const { data, attachment } = post;
  const changed = (file: Blob | undefined) => file && (change(file) as Blob | undefined);
  const files = Object.entries(data.files ?? {}).flatMap(([url, file]) => {
    const other = changed(file);
    return other ? [[url, other] as const] : [];
  });
  const document = changed(attachment?.file);
  const isLost = attachment?.file && !document && !attachment.pdfS3Path;
  return {
    ...post,
    data: { ...data, files: Object.fromEntries(files), recording: changed(data.recording) },
    attachment: isLost ? null : attachment && { ...attachment, file: document },
  };
}
