import type { Page } from "playwright-core";
import type { CanvasSceneData } from "../src/canvas/page_format/canvas_scene_data";
import type { BenchedKivora } from "./bench";

type Library = typeof import("fabric");
declare const window: Window & { bundled: Library };

/** An isolated page: others have clocks too coarse for a single pointer move. */
export async function openIsolated({ browser }: BenchedKivora, script: string): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1024, height: 768 }, deviceScaleFactor: 2 });
  await page.route("http://localhost/", (route) =>
    route.fulfill({
      contentType: "text/html",
      body: '<!doctype html><body style="margin: 0"><div id="root"></div>',
      headers: {
        "Cross-Origin-Opener-Policy": "same-origin",
        "Cross-Origin-Embedder-Policy": "require-corp",
      },
    }),
  );
  await page.goto("http://localhost/");
  // The runner of these files names functions through a helper of its own, also those that run in the page.
  await page.addScriptTag({ content: `${script}\nwindow.__name = (named) => named;` });
  return page;
}

// What follows runs in the browser.

/** What children's pages hold: strokes, shapes and words. */
export function makePage(count: number): CanvasSceneData {
  const { Canvas, Circle, Path, Rect, Textbox } = window.bundled;
  const canvas = new Canvas(undefined, {
    width: 1024,
    height: 768,
    isDrawingMode: true,
    backgroundColor: "#fff",
  });
  document.body.append(canvas.wrapperEl);
  Object.assign(window, { canvas });
  for (let index = 0; index < count; index++) {
    const place = { left: (index % 40) * 24 - 470, top: Math.floor(index / 40) * 28 - 340, strokeWidth: 0 };
    const color = `hsl(${index % 360} 70% 60%)`;
    const wave = `M 0 0 ${Array.from({ length: 40 }, (_, x) => `Q ${x} ${x % 9} ${x + 1} ${x % 7}`).join(" ")}`;
    const object = [
      () => new Rect({ ...place, width: 20, height: 20, fill: color }),
      () => new Circle({ ...place, radius: 11, fill: color }),
      () => new Path(wave, { ...place, fill: null, stroke: color, strokeWidth: 3 }),
      () => new Textbox(`Word ${index}`, { ...place, width: 60, fontSize: 12, fill: color }),
    ][index % 4]();
    canvas.add(object);
  }
  return canvas.toObject() as CanvasSceneData;
}

/** Draws a stroke and returns how long the page worked on each move of the pointer. */
export async function timeStroke([count, line, type]: readonly [
  number,
  number,
  "mouse" | "pointer",
]): Promise<number[]> {
  const surface = document.querySelector(".upper-canvas")!;
  const Event = type === "mouse" ? MouseEvent : PointerEvent;
  const send = (target: EventTarget, name: string, x: number, y: number) =>
    target.dispatchEvent(
      new Event(`${type}${name}`, {
        clientX: x,
        clientY: y,
        bubbles: true,
        cancelable: true,
        isPrimary: true,
      } as object),
    );
  const place = (move: number) => [60 + move * 7, 60 + line * 50 + 20 * Math.sin(move / 5)] as const;
  const times: number[] = [];
  send(surface, "down", ...place(0));
  for (let move = 1; move <= count; move++) {
    const start = performance.now();
    send(document, "move", ...place(move));
    times.push(performance.now() - start);
    // As a finger does it: several moves between two frames.
    if (move % 3 === 0) await new Promise(requestAnimationFrame);
  }
  send(document, "up", ...place(count));
  return times;
}
