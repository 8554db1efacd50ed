// @vitest-environment jsdom
import { Canvas, Rect, type FabricObject } from "fabric";
import { beforeEach, describe, expect, it } from "vitest";
import { customizeCanvas } from "../scene/canvas_customizations";
import { CanvasViewportManager } from "./canvas_viewport_manager";

customizeCanvas();

let canvas: Canvas;
let manager: CanvasViewportManager;

// The numbers in the tests rest on this size of 800 by 600. Adding objects doesn't ask for a
// drawing.
beforeEach(() => {
  canvas = new Canvas(undefined, { width: 800, height: 600, renderOnAddRemove: false });
  manager = new CanvasViewportManager(canvas);
});

/**
 * Takes edges, not sizes. With no stroke width, the bounding box is exactly what was asked for.
 */
function rect(left: number, top: number, right: number, bottom: number): Rect {
  const size = { width: right - left, height: bottom - top, strokeWidth: 0 };
  return new Rect({ originX: "left", originY: "top", left, top, ...size });
}

const marker = (): FabricObject => canvas.getObjects().find((object) => object.kivoraImplicitBounds)!;

/** Scale and translation. */
function view(): number[] {
  const [scale, , , , x, y] = canvas.viewportTransform;
  return [scale, x, y];
}

describe("the area of a page", () => {
  it("is a square that fits the canvas on a new page", () => {
    manager.setViewportToBounds();
    // The second call must find the marker that the first one added, not add another.
    manager.setViewportToBounds();
    expect(canvas.getObjects()).toHaveLength(1);
    expect(marker()).toMatchObject({
      width: 1024,
      height: 1024,
      opacity: 0,
      selectable: false,
      evented: false,
    });
    // The shorter side decides: 1024 units go into 600 pixels. The page's centre, 0, 0, lies in
    // the middle of the canvas.
    expect(view()).toEqual([600 / 1024, 400, 300]);
  });

  it("follows the content of a page that was saved without its marker", () => {
    // The area stays centred on 0, 0, so the farthest edge counts for both sides: 700 to the right
    // makes it 1400 wide, 200 down makes it 400 high.
    canvas.add(rect(-300, -100, 700, 200));
    manager.setViewportToBounds();
    expect(marker()).toMatchObject({ width: 1400, height: 400 });
    expect(manager.getVirtualDimensions()).toMatchObject({ left: -700, top: -200, width: 1400, height: 400 });
  });

  it("shrinks to the content when the marker is made anew", () => {
    manager.setViewportToBounds();
    canvas.add(rect(-100, -50, 100, 50));
    manager.recreateImplicitBounds();
    expect(marker()).toMatchObject({ width: 200, height: 100 });
  });

  it("stays usable when nothing on the page has a size", () => {
    // An object of no size doesn't count, nor does one marked as unclipped, however wide, so the
    // square of a new page is used.
    canvas.add(rect(0, 0, 0, 0));
    const dragged = rect(0, 0, 5000, 50);
    dragged.kivoraIsUnclipped = true;
    canvas.add(dragged);
    manager.setViewportToBounds();
    expect(manager.getVirtualDimensions()).toMatchObject({ width: 1024, height: 1024 });
  });

  it("survives a canvas that has no size yet", () => {
    canvas.setDimensions({ width: 0, height: 0 });
    manager.setViewportToBounds();
    canvas.setDimensions({ width: 800, height: 600 });
    manager.setViewportToBounds();
    expect(view()).toEqual([600 / 1024, 400, 300]);
  });
});

describe("zoom and pan", () => {
  beforeEach(() => manager.setViewportToBounds());

  it("goes from 1 to 4 in halves, and keeps the level when the canvas is resized", () => {
    const levels = [1, 2, 3, 4, 5, 6, 7].map(() => {
      manager.zoomIn();
      return manager.zoomPercentage;
    });
    // The seventh step stays at the limit of 4, just as 0.5 is raised to 1 below.
    expect(levels).toEqual([1.5, 2, 2.5, 3, 3.5, 4, 4]);
    manager.zoomTo(0.5);
    expect(manager.zoomPercentage).toBe(1);
    manager.zoomTo(2);
    canvas.setDimensions({ width: 400, height: 300 });
    manager.setViewportToBounds();
    // The level multiplies the scale that fits: a canvas 300 high fits at 300 / 1024, and level 2
    // doubles that.
    expect(view()[0]).toBeCloseTo((2 * 300) / 1024);
  });

  it("never shows what lies beside the page", () => {
    // At level 1 the whole area is in view, so there is no room to move.
    manager.panBy(50, 50);
    expect(view()).toEqual([600 / 1024, 400, 300]);
    manager.zoomTo(2);
    const positions = [
      [1e6, 1e6],
      [-1e7, -1e7],
    ].map(([dx, dy]) => {
      manager.panBy(dx, dy);
      return view().slice(1);
    });
    // At level 2, what filled the canvas measures 1600 by 1200 pixels. Its centre can go from 800,
    // 600, where its left and top edges meet those of the canvas, to 0, 0, where the right and
    // bottom ones do.
    expect(positions).toEqual([
      [800, 600],
      [0, 0],
    ]);
  });

  it("zooms in on the selected object, but not on a picture that fills the page", () => {
    const object = rect(90, 40, 110, 60);
    canvas.add(object);
    canvas.setActiveObject(object);
    manager.zoomTo(2);
    expect(object.getCenterPoint().transform(canvas.viewportTransform)).toMatchObject({ x: 400, y: 300 });

    manager.zoomTo(1);
    // The centre is now at 1.5, -0.5, so zooming in on this object would move the view off 400,
    // 300.
    object.set({ left: -510, top: -512, width: 1023, height: 1023 }).setCoords();
    manager.zoomTo(2);
    expect(view().slice(1)).toEqual([400, 300]);
  });

  it("tells its follower of each change", () => {
    const told: unknown[] = [];
    const follower = {
      onZoom: (oldZoom: number) => told.push(oldZoom),
      onPan: (event?: Event) => told.push(event),
    };
    const followed = new CanvasViewportManager(canvas, undefined, follower);
    const wheel = new Event("wheel");
    followed.panBy(10, 0);
    followed.zoomTo(2);
    followed.panBy(10, 0, wheel);
    // The first pan moved nothing at level 1 and isn't told. The zoom tells the level it came
    // from, and the last pan hands on its event.
    expect(told).toEqual([1, wheel]);
  });
});

describe("placing objects", () => {
  beforeEach(() => manager.setViewportToBounds());

  it("puts them exactly where asked, or a little beside it", () => {
    const object = rect(0, 0, 10, 10);
    const place = (...how: [("top" | "center")?, boolean?]) => {
      manager.positionObjectInViewport(object, ...how);
      const { x, y } = object.getCenterPoint().transform(canvas.viewportTransform);
      // The goal is the middle of the canvas, or for top a quarter of the way down: 150 of 600.
      return [Math.abs(x - 400), Math.abs(y - (how[0] === "top" ? 150 : 300))];
    };
    expect(Math.max(...place("top", true))).toBeCloseTo(0);
    // Repeated because the offset may differ each time; it has to stay within 80 pixels across and
    // 30 down.
    for (let time = 0; time < 20; time += 1) {
      const [x, y] = place();
      expect(x <= 80 && y <= 30).toBe(true);
    }
  });

  it.each([
    ["tall", "top", 800],
    ["higher than the page", "top", 2000],
    ["higher than the page, and placed by its middle", "center", 2000],
  ] as const)("shows all of an object that is %s", (_, originY, height) => {
    const object = rect(0, 0, 400, height).set({ originY });
    // With its centre a quarter of the way down, at -256, the object 800 high would start at -656,
    // above the page's edge at -512, so it has to end up lower. Those 2000 high must come out 1024
    // high.
    manager.positionObjectInViewport(object, "top");
    const { top, height: shownHeight } = object.getBoundingRect();
    expect([top, top + shownHeight]).toEqual([
      expect.closeTo(-512),
      expect.closeTo(Math.min(height, 1024) - 512),
    ]);
  });

  it("knows what is in view", () => {
    manager.zoomTo(2);
    // At level 2 the canvas shows about 683 units across, 341 to each side. The second starts at
    // 340 and is partly in view; the third starts at 345 and isn't.
    const inView = [rect(0, 0, 10, 10), rect(340, 0, 350, 10), rect(345, 0, 350, 10)];
    expect(inView.map((object) => manager.isObjectInViewport(object))).toEqual([true, true, false]);
  });
});
