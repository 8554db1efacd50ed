/** A colour as "#396FBF", "39b", "rgb(57, 111, 191)", "rgba(57, 111, 191, 0.5)" or its channels. */
type ColorInput = string | readonly number[];

/**
 * Holds either L*a*b* values or red, green and blue, depending on the function.
 */
type Triple = readonly [number, number, number];
/**
 * Red, green and blue count up to 255 and alpha up to 1; parsing doesn't clamp them.
 */
type Rgba = readonly [red: number, green: number, blue: number, alpha: number];

/**
 * Three or six digits, with or without the hash. Four or eight digits don't match.
 */
const HEX = /^#?([\da-f]{3}|[\da-f]{6})$/i;
/**
 * Whole numbers only: a sign, a fraction or a percent sign makes the match fail.
 */
const NUMBER = String.raw`\s*(\d+)\s*`;
const RGB = new RegExp(`^rgb\\s*\\(${NUMBER},${NUMBER},${NUMBER}\\)\\s*$`, "i");
const RGBA = new RegExp(`^rgba\\s*\\(${NUMBER},${NUMBER},${NUMBER},\\s*([\\d.]+)\\s*\\)\\s*$`, "i");

function parse(color: ColorInput): Rgba {
  // Channels given as an array skip the patterns; a missing alpha means opaque.
  if (typeof color !== "string") return [color[0], color[1], color[2], color[3] ?? 1];
  const hex = HEX.exec(color)?.[1];
  if (hex) {
    // Doubles each digit, so "39b" becomes "3399bb".
    const digits = hex.length === 3 ? hex.replace(/./g, "$&$&") : hex;
    const value = parseInt(digits, 16);
    // For 396FBF the shifts and masks give 0x39, 0x6F and 0xBF, which is 57, 111 and 191.
    return [value >> 16, (value >> 8) & 255, value & 255, 1];
  }
  const channels = RGB.exec(color) ?? RGBA.exec(color);
  if (!channels) throw new Error(`Unable to parse color from string ${color}`);
  // The rgb pattern has no fourth group, so its alpha falls back to 1.
  const alpha = parseFloat(channels[4] ?? "1");
  return [Number(channels[1]), Number(channels[2]), Number(channels[3]), Number.isNaN(alpha) ? 1 : alpha];
}

function write([red, green, blue]: Triple | Rgba, alpha: number): string {
  return `rgba(${red}, ${green}, ${blue}, ${alpha})`;
}

// CIE L*a*b* under daylight (D65): steps in it look even to the eye.

function toLab([red, green, blue]: Rgba): Triple {
  const [r, g, b] = [red, green, blue].map((channel) => {
    const c = channel / 255;
    // Undoes the sRGB transfer curve, because the matrix below needs linear light.
    return c > 0.04045 ? ((c + 0.055) / 1.055) ** 2.4 : c / 12.92;
  });
  // Dividing by the white point brings white to about 1, 1, 1, and so to a lightness of 100 with a
  // and b near 0.
  const [x, y, z] = [
    (0.4124 * r + 0.3576 * g + 0.1805 * b) / 0.95047,
    0.2126 * r + 0.7152 * g + 0.0722 * b,
    (0.0193 * r + 0.1192 * g + 0.9505 * b) / 1.08883,
  ].map((t) => (t > 0.008856 ? Math.cbrt(t) : 7.787 * t + 16 / 116));
  return [116 * y - 16, 500 * (x - y), 200 * (y - z)];
}

/**
 * The way back from toLab, without alpha. Its constants mirror those above, so a change to one
 * side needs the same change on the other.
 */
function fromLab([lightness, a, b]: Triple): Triple {
  const fy = (lightness + 16) / 116;
  const [x, y, z] = [a / 500 + fy, fy, fy - b / 200].map((t) =>
    t ** 3 > 0.008856 ? t ** 3 : (t - 16 / 116) / 7.787,
  );
  const [wx, wz] = [x * 0.95047, z * 1.08883];
  const [red, green, blue] = [
    3.2406 * wx - 1.5372 * y - 0.4986 * wz,
    -0.9689 * wx + 1.8758 * y + 0.0415 * wz,
    0.0557 * wx - 0.204 * y + 1.057 * wz,
  ].map((c) => {
    const channel = c > 0.0031308 ? 1.055 * c ** (1 / 2.4) - 0.055 : 12.92 * c;
    // Some L*a*b* values lie outside what sRGB can show. Clamping each channel keeps the result
    // valid, but its lightness may then differ from the one asked for.
    return Math.round(Math.min(1, Math.max(0, channel)) * 255);
  });
  return [red, green, blue];
}

/** All that answer a colour write it as "rgba(r, g, b, a)". */
export const ColorUtils = {
  /** How different two colours look (CIE94): 0 for equal ones, 100 from white to black. The first is the reference. */
  distance(color: ColorInput, other: ColorInput): number {
    const [l1, a1, b1] = toLab(parse(color));
    const [l2, a2, b2] = toLab(parse(other));
    const chroma = Math.hypot(a1, b1);
    const chromaStep = chroma - Math.hypot(a2, b2);
    // For two colours of the same hue, rounding can push this difference just below zero, and the
    // square root would then be NaN.
    const hueStep = Math.sqrt(Math.max(0, (a1 - a2) ** 2 + (b1 - b2) ** 2 - chromaStep ** 2));
    return Math.hypot(l1 - l2, chromaStep / (1 + 0.045 * chroma), hueStep / (1 + 0.015 * chroma));
  },

  getAlpha(color: ColorInput): number {
    return parse(color)[3];
  },

  setAlpha(color: ColorInput, alpha: number): string {
    // Replaces the old alpha rather than multiplying by it.
    return write(parse(color), alpha);
  },

  /** From 0 for black to 1 for white. */
  getLightness(color: ColorInput): number {
    return toLab(parse(color))[0] / 100;
  },

  /** The result is opaque. */
  setLightness(color: ColorInput, lightness: number): string {
    // Keeps a and b and exchanges only the lightness, so the tint stays while the colour gets
    // lighter or darker.
    const [, a, b] = toLab(parse(color));
    return write(fromLab([lightness * 100, a, b]), 1);
  },

  toRgbaString(color: ColorInput): string {
    const rgba = parse(color);
    return write(rgba, rgba[3]);
  },
};
