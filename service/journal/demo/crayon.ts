/**
 * Turns shapes, given as lists of points, into wobbly crayon strokes. Whatever is drawn ends in
 * line(), which adds one stroke to the list, so strokes stand in the order of the calls. All the
 * wobble comes from one seed that moves on with each number drawn: an added, removed or reordered
 * call changes the wobble of everything after it. The drawing methods return the crayon, so calls
 * can be chained.
 */
type Point = [x: number, y: number];

export interface Stroke {
  points: Point[];
  color: string;
  width: number;
}

/** Draws as children do: never quite straight, and colouring shapes in with one long zigzag. */
export class Crayon {
  readonly strokes: Stroke[] = [];
  #seed: number;

  constructor(seed: number) {
    this.#seed = seed;
  }

  /** The same for the same seed: pictures of the pages are kept beside them. */
  #random(from = -1, to = 1): number {
    // The seed has to start above 0 and below the modulus: 0 would stay 0 for good. The product
    // stays small enough to be exact.
    this.#seed = (this.#seed * 16807) % 2147483647;
    return from + ((to - from) * this.#seed) / 2147483647;
  }

  line(points: Point[], color: string, width: number, wobble = 1.5): this {
    const walked: Point[] = [points[0]!];
    for (const [index, [x, y]] of points.slice(1).entries()) {
      const [fromX, fromY] = points[index]!;
      // About one step for every 18 units: a length of 100 gives 6. Very short lines still get
      // one, so their end is reached.
      const steps = Math.max(1, Math.round(Math.hypot(x - fromX, y - fromY) / 18));
      for (let step = 1; step <= steps; step++) {
        const part = step / steps;
        // Measured from the given points, not from the last wobbled one, so that errors don't add
        // up along the way.
        walked.push([
          Math.round((fromX + (x - fromX) * part + this.#random() * wobble) * 10) / 10,
          Math.round((fromY + (y - fromY) * part + this.#random() * wobble) * 10) / 10,
        ]);
      }
    }
    this.strokes.push({ points: walked, color, width });
    return this;
  }

  /** `angle` is the direction of the zigzag in degrees. */
  fill(shape: Point[], color: string, width = 11, angle = 80): this {
    const turn = (angle * Math.PI) / 180;
    const [sin, cos] = [Math.sin(turn), Math.cos(turn)];
    // Turned back by the angle, the rows of the zigzag lie level and can be found by height alone.
    // Line by line they are turned forward again below.
    const turned = shape.map(([x, y]): Point => [x * cos + y * sin, y * cos - x * sin]);
    const heights = turned.map(([, y]) => y);
    const [top, bottom] = [Math.min(...heights) + width / 2, Math.max(...heights) - width / 2];
    const zigzag: Point[] = [];
    // Rows are closer than the crayon is wide, so they overlap: a width of 11 moves on by 6.82.
    for (let y = top, row = 0; y <= bottom; y += width * 0.62, row++) {
      const crossings = turned.flatMap(([x, height], index) => {
        const [nextX, nextHeight] = turned[(index + 1) % turned.length]!;
        // An edge counts if just one of its ends is at or above the row. That leaves out level
        // edges, which would divide by zero. Only the outermost crossings are used later, so dents
        // in a shape are coloured over.
        if (height <= y === nextHeight <= y) return [];
        return x + ((y - height) / (nextHeight - height)) * (nextX - x);
      });
      if (crossings.length < 2) continue;
      const inset = width * 0.4;
      const ends = [Math.min(...crossings) + inset, Math.max(...crossings) - inset];
      // One point for each row, left and right in turn. The wobble of 0.35 widths stays below the
      // inset of 0.4.
      const x = ends[row % 2]! + this.#random() * width * 0.35;
      zigzag.push([x * cos - y * sin, x * sin + y * cos]);
    }
    // A shape too small for two rows leaves no stroke.
    return zigzag.length > 1 ? this.line(zigzag, color, width, 1) : this;
  }

  outline(shape: Point[], color: string, width: number): this {
    // Goes on over the first edge again, so that the wobble leaves no gap where the outline
    // closes. It needs two points or more.
    return this.line([...shape, shape[0]!, shape[1]!], color, width, 0.8);
  }

  /** A small thing, coloured in to its edge. */
  solid(shape: Point[], color: string, width = 7, angle = 80): this {
    return this.fill(shape, color, width, angle).outline(shape, color, width);
  }

  /** Short strokes beside each other, as a sky or a meadow begins and ends. */
  fringe(fromX: number, toX: number, y: number, length: number, color: string, width = 13): this {
    const points: Point[] = [];
    for (let x = fromX, row = 0; x <= toX; x += width * 0.55, row++) {
      // A negative length points up the page, as y grows downwards.
      points.push([x, row % 2 ? y + length * this.#random(0.75, 1.15) : y]);
    }
    return this.line(points, color, width, 1);
  }
}

export function ellipse(x: number, y: number, radiusX: number, radiusY = radiusX, tilt = 0): Point[] {
  const turn = (tilt * Math.PI) / 180;
  return Array.from({ length: 20 }, (_, index): Point => {
    const angle = (index / 20) * 2 * Math.PI;
    const [dx, dy] = [Math.cos(angle) * radiusX, Math.sin(angle) * radiusY];
    return [x + dx * Math.cos(turn) - dy * Math.sin(turn), y + dx * Math.sin(turn) + dy * Math.cos(turn)];
  });
}

/**
 * Placed by its upper left corner, unlike an ellipse, which goes by its middle. The corners go
 * round in order, as fill() and outline() need them.
 */
export function box(x: number, y: number, width: number, height: number): Point[] {
  return [
    [x, y],
    [x + width, y],
    [x + width, y + height],
    [x, y + height],
  ];
}
