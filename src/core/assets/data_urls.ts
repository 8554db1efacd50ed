// Apart from the assets, so that the first script holds none of their kinds and names.

export function getBlobFromDataUrl(dataUrl: string): Blob {
  const [declaration, content] = dataUrl.split(",", 2);
  const type = /:([^;]*)/.exec(declaration)?.[1];
  return new Blob([Uint8Array.from(atob(content), (character) => character.charCodeAt(0))], { type });
}

/** Reads a file that this page holds without a wait, for what the browser allows only in the moment of a press. */
export function readAsDataUrlNow(url: string): string {
  const request = new XMLHttpRequest();
  request.open("GET", url, false);
  // Makes a letter of each byte, whose lower half is the byte.
  request.overrideMimeType("text/plain; charset=x-user-defined");
  request.send();
  const letters = request.responseText;
  const parts: string[] = [];
  for (let start = 0; start < letters.length; start += PART) {
    const codes = Array.from(letters.slice(start, start + PART), (letter) => letter.charCodeAt(0) & 0xff);
    parts.push(btoa(String.fromCharCode(...codes)));
  }
  return `data:${request.getResponseHeader("content-type")};base64,${parts.join("")}`;
}

/** Whole groups of three bytes, so that what is made of them can be joined. */
const PART = 30_000;

export function loadImage(url: string): Promise<HTMLImageElement> {
  return new Promise((done, fail) => {
    const image = new Image();
    image.addEventListener("load", () => done(image));
    image.addEventListener("error", fail);
    image.src = url;
  });
}
