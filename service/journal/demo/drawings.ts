/*
 * Holds the pictures of the example class as code: small helpers draw a sun, a plant or a person
 * with a crayon, and each drawing puts them together at fixed places. A drawing starts its own
 * crayon with a fixed seed and returns it with a background and, where it has words, labels.
 * Helpers draw from back to front, and they all use up the same run of chance numbers, so a change
 * to one of them also shifts the wobble of whatever follows it in a picture.
 */
import { box, Crayon, ellipse } from "./crayon";

/** What the children of Willowbrook Primary have drawn. Pages are 800 by 600, with the origin in the middle. */
export interface Drawing {
  crayon: Crayon;
  labels?: Label[];
  background?: string;
}

/**
 * Words are kept apart from the strokes but use the same coordinates, as the number line shows:
 * its labels share their x with the ticks.
 */
export interface Label {
  text: string;
  x: number;
  y: number;
  color?: string;
  /** Without a box around it. */
  isPlain?: boolean;
  /** Where a press leads, from this Kivora's address on. */
  link?: { title: string; url: string };
  /** A recording that a press plays. */
  hasSound?: boolean;
}

/** A page of the web, played by this Kivora. */
export const BEANS = { title: "How a bean grows", url: "/outside/beans" };

const INK = "#333333";
const SKY = "#9adcf0";
const SOIL = "#8a5a34";
const GREEN = "#46a64f";
const DARK_GREEN = "#2c7a4b";
const SUN = "#f5b21a";
const RED = "#e8304f";
const BLUE = "#0a43c2";
const PAPER = "#fffdf6";
const NIGHT = "#24355c";

/**
 * A little past the page's edges at -400 and 400, so that the ragged ends of a fringe fall
 * outside.
 */
const [LEFT, RIGHT] = [-410, 410];

function sun(crayon: Crayon, x: number, y: number, radius = 46): void {
  crayon.fill(ellipse(x, y, radius), SUN, 12, 85);
  for (let ray = 0; ray < 8; ray++) {
    // The added 0.2 turns the rays by about 11 degrees, so that none is exactly level or upright.
    const angle = (ray / 8) * 2 * Math.PI + 0.2;
    const [dx, dy] = [Math.cos(angle) * radius, Math.sin(angle) * radius];
    // Rays begin clear of the disc: with a radius of 46 they go from about 67 to 85 from the
    // middle.
    crayon.line([[x + dx * 1.45, y + dy * 1.45], [x + dx * 1.85, y + dy * 1.85]], SUN, 10); // prettier-ignore
  }
}

function garden(crayon: Crayon): void {
  crayon.fringe(LEFT, RIGHT, -300, 46, SKY, 15);
  // Soil grows up from the lower edge, to somewhere between 212 and 164. The second, shorter pass
  // fills the gaps between the strokes of the first.
  crayon.fringe(LEFT, RIGHT, 300, -118, SOIL, 17).fringe(LEFT, RIGHT, 304, -96, SOIL, 17);
}

/**
 * Here x and y are where the leaf is attached. A tilt of 0 points right and -90 straight up.
 */
function leaf(crayon: Crayon, x: number, y: number, length: number, tilt: number, color = GREEN): void {
  const turn = (tilt * Math.PI) / 180;
  const [dx, dy] = [Math.cos(turn) * length, Math.sin(turn) * length];
  crayon.solid(ellipse(x + dx / 2, y + dy / 2, length / 2, length / 5, tilt), color, 7, tilt + 70);
  // The vein ends before the tip. Leaves of any colour but the usual green get a brown one.
  crayon.line([[x, y], [x + dx * 0.85, y + dy * 0.85]], color === GREEN ? DARK_GREEN : SOIL, 3); // prettier-ignore
}

function bean(crayon: Crayon, x: number, y: number, size = 1): void {
  crayon.fill(ellipse(x, y, 27 * size, 17 * size), "#e9b98a", 9, 10);
  // The outline is 2 units larger all round, so that it frames the colour instead of covering it.
  crayon.outline(ellipse(x, y, 29 * size, 19 * size), "#5c3014", 6);
}

function roots(crayon: Crayon, x: number, ground: number, color = "#f7efdc"): void {
  for (const side of [-1, 0, 1]) {
    crayon.line([[x, ground], [x + side * 16, ground + 30], [x + side * 24, ground + 58]], color, 5); // prettier-ignore
  }
}

/**
 * Here ground is the height at which the stalk leaves the soil; the stalk starts 4 below it to
 * join the roots. Without pairs there are no leaves, and without a colour no flower.
 */
function plant(
  crayon: Crayon,
  x: number,
  ground: number,
  height: number,
  pairs: number,
  flower?: string,
): void {
  crayon.line([[x, ground + 4], [x + 5, ground - height / 2], [x, ground - height]], GREEN, 11, 2); // prettier-ignore
  for (let pair = 0; pair < pairs; pair++) {
    // Pairs are spread from the top down. With ground 190, height 240 and 3 pairs they are at -36,
    // 34 and 104.
    const y = ground - height + 14 + (pair * (height - 30)) / pairs;
    // Both leaves point outwards and up. Each lower pair is 2 shorter and lies 6 degrees flatter.
    leaf(crayon, x, y + 8, 66 - pair * 2, 205 - pair * 6);
    leaf(crayon, x, y - 6, 66 - pair * 2, -24 + pair * 6);
  }
  if (!flower) return;
  const top = ground - height - 16;
  for (const [dx, dy] of [
    [-19, 4],
    [19, 8],
    [0, -19],
  ] as const) {
    // prettier-ignore
    crayon.solid(ellipse(x + dx, top + dy, 13, 12), flower, 8, 40 + dx);
  }
}

function ladybird(crayon: Crayon, x: number, y: number): void {
  // Legs come before the body, which then covers their upper ends.
  for (const dx of [-9, 0, 8]) crayon.line([[x + dx, y + 8], [x + dx - 3, y + 24]], INK, 3, 0.5); // prettier-ignore
  crayon.solid(ellipse(x + 19, y + 3, 4, 5), INK, 6).solid(ellipse(x, y, 16, 12), "#d50101", 7);
  for (const [dx, dy] of [
    [-8, -4],
    [2, 5],
    [5, -7],
  ] as const) {
    // prettier-ignore
    crayon.line([[x + dx, y + dy], [x + dx + 1, y + dy + 1]], INK, 6, 0); // prettier-ignore
  }
}

/**
 * For lit, 0 is a new moon and 1 a full one. The light is on the right until half, then spreads to
 * the left.
 */
function moon(crayon: Crayon, x: number, y: number, radius: number, lit: number): void {
  crayon.outline(ellipse(x, y, radius), "#8fa0c9", 4);
  if (!lit) return;
  // The border between light and dark is half an ellipse. With a radius of 118, lit 0.12 makes it
  // about 90 wide from the middle, 0.5 makes it a straight line, and 1 the whole radius.
  const dark = ellipse(x, y, radius * Math.abs(1 - 2 * lit), radius);
  // One unit of slack keeps the highest and lowest points, whose x can come out a hair beside the
  // middle.
  const edge = ellipse(x, y, radius).filter(([px]) => px >= x - 1);
  // Below half the border bulges to the right and leaves a crescent; from half on it bulges to the
  // left and adds to the lit side.
  const inner = dark.filter(([px]) => (lit < 0.5 ? px >= x - 1 : px <= x + 1));
  const byHeight = (points: typeof edge) => points.sort(([, a], [, b]) => a - b);
  // Down the outer edge and back up the border, so that the shape goes round without crossing
  // itself.
  crayon.fill([...byHeight(edge), ...byHeight(inner).reverse()], "#f7e9a0", 10, 20);
}

function stars(crayon: Crayon, ...places: [x: number, y: number][]): void {
  for (const [x, y] of places) {
    crayon.line([[x - 9, y], [x + 9, y]], "#f7e9a0", 4, 1).line([[x, y - 9], [x, y + 9]], "#f7e9a0", 4, 1); // prettier-ignore
  }
}

function fish(crayon: Crayon, x: number, y: number, size: number, color: string): void {
  // The tail reaches 6 units, times size, into the body, which is drawn after it and hides the
  // joint. The crayon's width doesn't grow with size.
  crayon.solid([[x - 40 * size, y], [x - 74 * size, y - 26 * size], [x - 70 * size, y + 28 * size]], color, 8); // prettier-ignore
  crayon.solid(ellipse(x, y, 46 * size, 26 * size), color, 9, 70);
  // A line of hardly any length makes a dot as big as the crayon is wide.
  crayon.line([[x + 26 * size, y - 7 * size], [x + 27 * size, y - 6 * size]], INK, 8, 0); // prettier-ignore
  for (const dx of [-16, 0]) crayon.line([[x + dx * size, y - 14 * size], [x + (dx - 7) * size, y], [x + dx * size, y + 14 * size]], "#fffdf6", 4); // prettier-ignore
}

/**
 * The middle of the jar is at x and y. Its water begins 24 below that and keeps 6 units away from
 * the glass.
 */
function jar(crayon: Crayon, x: number, y: number): void {
  crayon
    .fill(box(x - 82, y + 24, 164, 96), "#cfe9f2", 13, 4)
    .outline(box(x - 88, y - 120, 176, 246), "#6f8f9c", 7);
  crayon.line([[x - 100, y - 122], [x + 100, y - 122]], "#6f8f9c", 14); // prettier-ignore
}

function kite(crayon: Crayon, x: number, y: number): void {
  // Four triangles meet at x and y. The lower two are longer, 98 against 84, which gives the kite
  // its shape.
  crayon.fill([[x, y - 84], [x + 62, y], [x, y]], RED, 11, 60).fill([[x, y - 84], [x - 62, y], [x, y]], SUN, 11, 60); // prettier-ignore
  crayon.fill([[x, y + 98], [x + 62, y], [x, y]], "#396fbf", 11, 60).fill([[x, y + 98], [x - 62, y], [x, y]], GREEN, 11, 60); // prettier-ignore
  crayon.line([[x, y + 98], [x + 40, y + 170], [x - 20, y + 240], [x + 30, y + 330]], INK, 4, 4); // prettier-ignore
  for (const [dx, dy] of [[38, 168], [-16, 236]] as const) crayon.solid(ellipse(x + dx, y + dy, 15, 6, 20), RED, 6); // prettier-ignore
}

/**
 * The head's middle is at x and y, and the feet are 148 below it, so that is what to reckon with
 * when placing somebody on a meadow.
 */
function person(crayon: Crayon, x: number, y: number, shirt: string, hair: string): void {
  crayon.solid(ellipse(x, y, 22, 24), "#e9b98a", 8).fringe(x - 24, x + 24, y - 30, 16, hair, 9);
  crayon.solid(box(x - 20, y + 36, 40, 56), shirt, 9, 86);
  for (const side of [-1, 1]) {
    // Hands end higher than the shoulders, at 22 against 44 below the head's middle, so the arms
    // are raised.
    crayon.line([[x + side * 20, y + 44], [x + side * 52, y + 22]], "#e9b98a", 9); // prettier-ignore
    crayon.line([[x + side * 11, y + 98], [x + side * 13, y + 148]], "#396fbf", 11); // prettier-ignore
    crayon.line([[x + side * 8, y - 4], [x + side * 8 + 1, y - 3]], INK, 5, 0); // prettier-ignore
  }
  crayon.line([[x - 8, y + 9], [x, y + 13], [x + 8, y + 9]], RED, 4, 0.5); // prettier-ignore
}

/** What stands before the film for new teachers. Its middle is left free for the button that starts it. */
export function drawFriends(): Drawing {
  const crayon = new Crayon(17);
  crayon.fringe(LEFT, RIGHT, -240, 56, SKY, 15);
  sun(crayon, -316, -128, 30);
  crayon.fringe(LEFT, RIGHT, 240, -56, GREEN, 17);
  // Arms reach 52 to the side, so the inner two at -200 and 200 leave everything from -148 to 148
  // free.
  const friends = [
    [-320, 44, RED, INK],
    [-200, 54, SUN, "#5c3014"],
    [200, 54, "#b0285a", "#a0522d"],
    [320, 44, GREEN, SUN],
  ] as const;
  for (const [x, y, shirt, hair] of friends) person(crayon, x, y, shirt, hair);
  return { crayon, background: PAPER };
}

function flower(crayon: Crayon, x: number, ground: number, height: number, color: string): void {
  // The blossom's middle, around which six petals stand 60 degrees apart.
  const top = ground - height;
  crayon.line([[x, ground], [x + 3, top]], DARK_GREEN, 6); // prettier-ignore
  leaf(crayon, x, ground - height * 0.3, 26, -35);
  for (let petal = 0; petal < 6; petal++) {
    const angle = (petal / 6) * 2 * Math.PI;
    crayon.solid(ellipse(x + Math.cos(angle) * 13, top + Math.sin(angle) * 13, 8), color, 6, petal * 30);
  }
  // Drawn last, over the inner ends of the petals. A yellow flower gets a red middle, which would
  // not show in its own colour.
  crayon.solid(ellipse(x, top, 7), color === SUN ? RED : SUN, 6);
}

/** For the head of the class's blog: 1600 by 200, with all that matters in the middle, as phones show only that. */
export function drawFlowerBed(): Drawing {
  const crayon = new Crayon(29);
  const colors = [RED, "#b0285a", "#f47c3c", "#396fbf", SUN];
  for (let place = -8; place <= 8; place++) {
    // Uneven but the same on both sides, as the place is squared: 0 gives 74, 1 gives 81, 2 gives
    // 102 and 3 gives 103.
    const height = 74 + ((place * place * 7) % 34);
    // The 10 keeps the index from going below 0, where there is no colour: place -8 gives 2.
    flower(crayon, place * 96, 66, height, colors[(place + 10) % colors.length]!);
  }
  ladybird(crayon, -52, 26);
  ladybird(crayon, 334, 30);
  crayon.fringe(-810, 810, 100, -46, GREEN, 17);
  return { crayon, background: PAPER };
}

/**
 * Entries are functions, so each call draws anew and gets strokes of its own, the same ones every
 * time thanks to the fixed seed.
 */
export const DRAWINGS = {
  beanGrows(): Drawing {
    const crayon = new Crayon(12);
    garden(crayon);
    bean(crayon, -265, 225);
    // Roots belong to the two that have sprouted, and come first so that the stalks start on top
    // of them.
    for (const x of [-45, 160]) roots(crayon, x, 190);
    plant(crayon, -45, 190, 100, 1);
    plant(crayon, 160, 190, 240, 3, RED);
    ladybird(crayon, -155, 168);
    sun(crayon, 300, -165, 50);
    const labels = [
      { text: "Day 1", x: -265, y: 130 },
      { text: "Day 5", x: -45, y: 22 },
      {
        text: "Day 12",
        x: 140,
        y: -132,
        link: BEANS,
      },
    ];
    return { crayon, labels, background: PAPER };
  },

  beanInJar(): Drawing {
    const crayon = new Crayon(31);
    crayon.fill(box(-500, 150, 1000, 200), "#d9a066", 19, 3);
    jar(crayon, 0, 30);
    // The bean covers about 37 to 83. The roots start at 82 and end at 140, still in the water,
    // which goes down to 150; the stalk starts at 48, inside the bean.
    bean(crayon, 6, 60, 1.2);
    roots(crayon, 4, 82, "#ffffff");
    plant(crayon, 4, 44, 120, 1);
    return { crayon, background: "#fdf3dd" };
  },

  // The numbers are the seed and the lit part; the pairs are the places of the stars, chosen to
  // keep clear of the moon.
  newMoon: () => moonNight(3, 0.12, "Monday", [[-300, -200], [240, -120], [300, 160], [-190, 190]]), // prettier-ignore
  halfMoon: () => moonNight(5, 0.5, "Friday", [[-320, 120], [-230, -190], [290, -200], [210, 210]]), // prettier-ignore
  fullMoon: () => moonNight(8, 1, "Wednesday", [[-300, -120], [290, 140], [-240, 210]]), // prettier-ignore

  sea(): Drawing {
    const crayon = new Crayon(21);
    // Wider and deeper than the page, so the turns of the zigzag at the sides can't be seen. The
    // wavy line then goes along its upper edge.
    crayon.fill(box(-500, -140, 1000, 480), "#8fd3e8", 23, 2);
    crayon.line([[LEFT, -150], [-260, -170], [-120, -146], [20, -172], [180, -146], [RIGHT, -168]], "#396fbf", 9, 4); // prettier-ignore
    sun(crayon, -290, -230, 34);
    fish(crayon, -150, 20, 1.3, "#f47c3c");
    fish(crayon, 170, -40, 0.9, SUN);
    fish(crayon, 130, 130, 1.1, "#b0285a");
    for (const [x, y] of [[-70, -30], [-52, -62], [250, -80]] as const) crayon.outline(ellipse(x, y, 9), PAPER, 4); // prettier-ignore
    for (const x of [-330, -290, 300, 340]) crayon.line([[x, 300], [x + 16, 240], [x - 8, 190], [x + 10, 140]], DARK_GREEN, 12, 3); // prettier-ignore
    return { crayon, background: PAPER };
  },

  kite(): Drawing {
    const crayon = new Crayon(17);
    crayon.fringe(LEFT, RIGHT, -300, 60, SKY, 15).fringe(LEFT, RIGHT, 300, -70, GREEN, 15);
    // This calls the helper above, not the method itself: a method written this way doesn't bring
    // its own name into scope.
    kite(crayon, 60, -110);
    sun(crayon, -280, -160, 44);
    person(crayon, -130, 90, RED, "#5c3014");
    return { crayon, background: PAPER };
  },

  numberLine(): Drawing {
    const crayon = new Crayon(4);
    crayon.line([[-350, 60], [350, 60]], INK, 8); // prettier-ignore
    const numbers = Array.from({ length: 11 }, (_, index) => ({
      text: String(index),
      x: -340 + index * 68,
      y: 110,
    }));
    for (const { x } of numbers) crayon.line([[x, 40], [x, 80]], INK, 6); // prettier-ignore
    for (const [index, color] of [RED, "#396fbf", GREEN].entries()) {
      // A jump of 204 is three times the 68 between numbers, so the arcs go from 0 to 3, 6 and 9.
      // The last ends at 272, where the ladybird sits.
      const [from, to] = [-340 + index * 204, -340 + (index + 1) * 204];
      crayon.line([[from, 36], [from + 40, -40], [(from + to) / 2, -72], [to - 40, -40], [to, 36]], color, 9, 3); // prettier-ignore
    }
    ladybird(crayon, 280, 8);
    const jumps = [{ text: "3 + 3 + 3 = 9", x: 0, y: -190, color: BLUE }];
    return {
      crayon,
      labels: [...jumps, ...numbers.map((label) => ({ ...label, color: INK, isPlain: true }))],
      background: PAPER,
    };
  },

  weather(): Drawing {
    const crayon = new Crayon(9);
    // Phones have their tools at both sides.
    const labels = ["Mon", "Tue", "Wed"].map((text, index) => ({ text, x: -185 + index * 185, y: -90 }));
    sun(crayon, -185, 40, 46);
    for (const x of [0, 185]) {
      // Three overlapping ellipses make a cloud, the largest last and in the middle.
      for (const [dx, y, radius] of [[-40, 46, 32], [40, 46, 32], [0, 26, 44]] as const) crayon.solid(ellipse(x + dx, y, radius), "#a9b7c9", 13); // prettier-ignore
    }
    // Rain falls from the cloud at 185 alone, which is the one for Wednesday.
    for (const dx of [-46, -10, 26, 60]) crayon.line([[185 + dx, 104], [171 + dx, 162]], "#396fbf", 7); // prettier-ignore
    return { crayon, labels, background: PAPER };
  },

  classRules(): Drawing {
    const crayon = new Crayon(27);
    crayon.fringe(LEFT, RIGHT, 300, -60, GREEN, 15);
    const shirts = [RED, "#396fbf", SUN, GREEN, "#b0285a"];
    // Matched with the shirts by index, so both lists need the same length.
    const hair = [INK, "#5c3014", SUN, "#a2532c", INK];
    for (const [index, shirt] of shirts.entries())
      person(crayon, -280 + index * 140, 60, shirt, hair[index]!);
    const labels = [{ text: "We listen to each other", x: 0, y: -180, color: "#2c7a4b" }];
    return { crayon, labels, background: PAPER };
  },

  redLeaf: () => foundLeaf(41, "#c8402f"),
  yellowLeaf: () => foundLeaf(43, "#e0a41b"),

  acorn(): Drawing {
    const crayon = new Crayon(44);
    // The cup comes second and covers the top of the nut: it goes from -106 to -14, while the nut
    // starts at -60.
    crayon.solid(ellipse(0, 50, 78, 110), "#b9793c", 15, 75).solid(ellipse(0, -60, 104, 46), SOIL, 12, 40);
    crayon.line([[0, -110], [14, -170]], SOIL, 16); // prettier-ignore
    return { crayon, background: "#eef5e6" };
  },

  snails(): Drawing {
    const crayon = new Crayon(51);
    crayon.fringe(LEFT, RIGHT, 300, -80, GREEN, 15);
    // Each place is the middle of a shell. The body lies 46 below, just the shell's radius, so the
    // shell rests on it.
    for (const [x, y, color] of [
      [-190, -80, "#b0285a"],
      [40, 50, "#396fbf"],
      [-60, 170, "#f47c3c"],
    ] as const) {
      // prettier-ignore
      crayon.line([[x - 80, y + 46], [x + 60, y + 46], [x + 100, y + 10]], "#cfae7e", 20, 2); // prettier-ignore
      crayon.solid(ellipse(x, y, 46), color, 11).line([[x, y], [x + 16, y - 8], [x + 4, y - 26], [x - 24, y - 12], [x - 14, y + 22], [x + 26, y + 18]], PAPER, 5); // prettier-ignore
      crayon.line([[x + 100, y + 8], [x + 118, y - 18]], "#cfae7e", 5); // prettier-ignore
    }
    crayon.line([[300, -240], [300, 230]], INK, 6); // prettier-ignore
    return {
      crayon,
      background: PAPER,
      labels: [{ text: "Finish", x: 300, y: -240, color: RED, hasSound: true }],
    };
  },

  book(): Drawing {
    const crayon = new Crayon(61);
    crayon
      .fill(box(-230, -150, 220, 300), "#f6d7df", 17, 85)
      .fill(box(10, -150, 220, 300), "#d9e8fb", 17, 85);
    // The cover stands 6 outside the pages, and the line down the middle fills the gap of 20
    // between them.
    crayon.outline(box(-236, -156, 472, 312), INK, 7).line([[0, -156], [0, 156]], INK, 6); // prettier-ignore
    plant(crayon, 120, 110, 150, 1, RED);
    for (const y of [-90, -50, -10, 30, 70]) crayon.line([[-200, y], [-40, y]], INK, 4); // prettier-ignore
    return { crayon, background: PAPER };
  },
} satisfies Record<string, () => Drawing>;

/**
 * Follows from the keys above, so a new drawing is a valid name at once, and a removed one fails
 * wherever it is still used.
 */
export type DrawingName = keyof typeof DRAWINGS;

function moonNight(seed: number, lit: number, day: string, places: [number, number][]): Drawing {
  const crayon = new Crayon(seed);
  moon(crayon, 0, -20, 118, lit);
  stars(crayon, ...places);
  crayon.fringe(LEFT, RIGHT, 300, -50, "#172443", 15);
  return { crayon, labels: [{ text: day, x: 0, y: 205, color: "#5d44a0" }], background: NIGHT };
}

function foundLeaf(seed: number, color: string): Drawing {
  const crayon = new Crayon(seed);
  crayon.line([[0, 230], [4, 120]], SOIL, 12); // prettier-ignore
  for (const tilt of [-90, -140, -40, -178, -2])
    leaf(crayon, 0, 120, 230 - Math.abs(tilt + 90) * 0.6, tilt, color);
  return { crayon, background: "#eef5e6" };
}
