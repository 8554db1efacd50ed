// Apart from the assets, so that the first script holds none of their kinds and names.

export function getBlobFromDataUrl(dataUrl: string): Blob {
  const [declaration, content] = dataUrl.split(",", 2);
  const type = /:([^;]*)/.exec(declaration)?.[1];
  return new Blob([Uint8Array.from(atob(content), (character) => character.charCodeAt(0))], { type });
}

export function loadImage(url: string): Promise<HTMLImageElement> {
  return new Promise((done, fail) => {
    const image = new Image();
    image.addEventListener("load", () => done(image));
    image.addEventListener("error", fail);
    image.src = url;
  });
}
