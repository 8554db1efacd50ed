import { ColorUtils } from "../../design/theme/color_utils";
import { COLOR_SLIDER_COLORS } from "./color_slider_colors";

/** A place on the colour slider. */
export interface ColorChoice {
  /** Pixels from the top of the bar. */
  y: number;
  color: string;
  name: string;
}

type Rgb = readonly [number, number, number];

const ALIKE = 1;

/** The bar as a picture: what is chosen from it is computed in the same steps. */
export const COLOR_GRADIENT = `linear-gradient(${COLOR_SLIDER_COLORS.map(({ rgb }) => `rgb(${rgb.join(" ")})`).join(", ")})`;

/** The choice at a height of the bar; beyond its ends, the one at the end. */
export function choiceAt(height: number, barHeight: number): ColorChoice {
  const y = Math.min(Math.max(height, 0), barHeight - 1);
  return { y, color: `rgba(${rgbAt(y, barHeight).join(",")},1)`, name: nameAt(y, barHeight) };
}

/** Where a colour stands on the bar, or the one that looks most like it. */
export function choiceOf(color: string, barHeight: number): ColorChoice {
  let nearest = { y: 0, distance: Infinity };
  for (let y = 0; y < barHeight && nearest.distance >= ALIKE; y += 1) {
    const distance = ColorUtils.distance(rgbAt(y, barHeight), color);
    if (distance < nearest.distance) nearest = { y, distance };
  }
  return { y: nearest.y, color, name: nameAt(nearest.y, barHeight) };
}

function nameAt(y: number, barHeight: number): string {
  return COLOR_SLIDER_COLORS[Math.floor((COLOR_SLIDER_COLORS.length * y) / barHeight)].name;
}

function rgbAt(y: number, barHeight: number): Rgb {
  const last = COLOR_SLIDER_COLORS.length - 1;
  const position = Math.min(Math.max(((Math.floor(y) + 0.5) / barHeight) * last, 0), last);
  const index = Math.min(Math.floor(position), last - 1);
  const [above, below] = [COLOR_SLIDER_COLORS[index].rgb, COLOR_SLIDER_COLORS[index + 1].rgb];
  const mix = (channel: 0 | 1 | 2) =>
    Math.round(above[channel] + (below[channel] - above[channel]) * (position - index));
  return [mix(0), mix(1), mix(2)];
}
