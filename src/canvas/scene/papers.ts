import { Pattern } from "fabric";
import { extendMethod } from "./extend_method";

/** For each unit of the page. With more of them, thin lines fade. */
const PIXELS = 2;

/**
 * Paper with lines is a small drawing, an SVG, that repeats. WebKit lets nobody read a canvas with such a one on it, so
 * no page of it could be posted; its pixels may repeat.
 */
export function repeatPixelsOfPapers(): void {
  const papers = new WeakMap<HTMLImageElement, HTMLCanvasElement>();
  extendMethod(
    Pattern,
    "toLive",
    (toLive) =>
      function (this: Pattern, context: CanvasRenderingContext2D): CanvasPattern | null {
        const { source, repeat } = this;
        if (!(source instanceof HTMLImageElement) || !source.complete || !source.naturalWidth) {
          return toLive.call(this, context);
        }
        const paper = papers.get(source) ?? drawPaper(source);
        papers.set(source, paper);
        const pattern = context.createPattern(paper, repeat);
        pattern?.setTransform({ a: 1 / PIXELS, d: 1 / PIXELS });
        return pattern;
      },
  );
}

function drawPaper(source: HTMLImageElement): HTMLCanvasElement {
  const paper = document.createElement("canvas");
  paper.width = source.naturalWidth * PIXELS;
  paper.height = source.naturalHeight * PIXELS;
  paper.getContext("2d")!.drawImage(source, 0, 0, paper.width, paper.height);
  return paper;
}
