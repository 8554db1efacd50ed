import { use, type CSSProperties } from "react";
import {
  getBestVariantForSize,
  SIZE_CLASSES,
  SizeClassContext,
  type SizeClass,
  type Variants,
} from "./size_class";

export type Style = CSSProperties;

/** One style or any nesting of them; later ones win, and gaps are skipped. */
export type StyleProp = Style | readonly StyleProp[] | false | null | undefined;

/** A style that may say something else for some sizes: `{ width: 50, small: { width: 40 } }`. */
type StyleWithVariants = Style & Variants<Style>;

const variantsOf = new WeakMap<Style, Variants<Style>>();

function isList(style: StyleProp): style is readonly StyleProp[] {
  return Array.isArray(style);
}

function flat(style: StyleProp): Style[] {
  if (isList(style)) return style.flatMap(flat);
  return style ? [style] : [];
}

export const StyleSheet = {
  /** Call it once, when the module loads. */
  create<Name extends string>(styles: Record<Name, StyleWithVariants>): Record<Name, Style> {
    const entries = Object.entries<StyleWithVariants>(styles).map(([name, { ...style }]) => {
      const variants: { [size in SizeClass]?: Style } = {};
      for (const size of SIZE_CLASSES) {
        if (style[size]) variants[size] = style[size];
        delete style[size];
      }
      if (Object.keys(variants).length) variantsOf.set(style, variants);
      return [name, style];
    });
    return Object.fromEntries(entries) as Record<Name, Style>;
  },

  flat,

  flatten(style: StyleProp): Style {
    return Object.assign({}, ...flat(style)) as Style;
  },

  absoluteFill: { position: "absolute", inset: 0 } satisfies Style,
};

/** The style as it is for the size: each variant comes right after its own style. */
export function styleForSize(style: StyleProp, size: SizeClass): Style {
  return StyleSheet.flatten(
    flat(style).map((each) => [each, getBestVariantForSize(variantsOf.get(each) ?? {}, size)]),
  );
}

/** Only components whose style has variants are drawn again when the size changes. */
export function useStyle(style: StyleProp): Style | undefined {
  if (!style) return undefined;
  const hasVariants = flat(style).some((each) => variantsOf.has(each));
  // oxlint-disable-next-line react/rules-of-hooks -- `use` may be called conditionally
  return hasVariants ? styleForSize(style, use(SizeClassContext).size) : StyleSheet.flatten(style);
}
