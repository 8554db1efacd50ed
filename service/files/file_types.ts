/**
 * The files that Kivora takes, by extension. A name never carries any other, and the browser shows only these media
 * types itself: all else is saved.
 */
const SHOWN: Record<string, string> = {
  jpg: "image/jpeg",
  png: "image/png",
  gif: "image/gif",
  webp: "image/webp",
  heic: "image/heic",
  webm: "video/webm",
  mkv: "video/x-matroska",
  flv: "video/x-flv",
  mp4: "video/mp4",
  mov: "video/quicktime",
  ogv: "video/ogg",
  "3gp": "video/3gpp",
  mp3: "audio/mpeg",
  mpeg: "audio/mpeg",
  wav: "audio/wav",
  m4a: "audio/mp4",
  pdf: "application/pdf",
  vtt: "text/vtt",
};

const SAVED = ["json", "txt", "csv", "zip", "doc", "docx", "ppt", "pptx", "xls", "xlsx"];

/** What the page calls the same types. */
const OTHER_NAMES: Record<string, string> = { jpeg: "jpg", "x-m4a": "m4a", "x-wav": "wav", plain: "txt" };

/** The extension as Kivora writes it, or nothing for one it doesn't take. */
export function knownExtension(extension: string): string | undefined {
  const lower = extension.toLowerCase();
  const known = Object.hasOwn(OTHER_NAMES, lower) ? OTHER_NAMES[lower]! : lower;
  return Object.hasOwn(SHOWN, known) || SAVED.includes(known) ? known : undefined;
}

export function shownType(name: string): string | undefined {
  const extension = name.slice(name.lastIndexOf(".") + 1);
  // Only Kivora's own staff can upload these.
  return extension === "svg" ? "image/svg+xml" : SHOWN[extension];
}

/** Pictures of these types can be scaled. */
export function isScalable(name: string): boolean {
  return /\.(jpg|png|gif|webp)$/.test(name);
}

const PICTURES: [extension: string, beginning: RegExp][] = [
  ["jpg", /^\xff\xd8\xff/],
  ["png", /^\x89PNG\r\n/],
  ["gif", /^GIF8/],
  ["webp", /^RIFF....WEBP/s],
  ["heic", /^....ftyp(heic|heix|mif1|msf1)/s],
];

/** Told by the bytes: a name or type may say anything. Nothing for what is no picture. */
export function pictureExtension(bytes: Uint8Array): string | undefined {
  const beginning = Buffer.from(bytes.subarray(0, 16)).toString("latin1");
  return PICTURES.find(([, pattern]) => pattern.test(beginning))?.[0];
}
