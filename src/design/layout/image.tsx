/*
 * Draws an `img` that takes the kit's props, with the label as its `alt` text, which is empty when
 * there is no label.
 */
import { joinClasses } from "../core/join_classes";
import { useElementProps, type KitProps } from "./kit_props";
import styles from "./view.module.css";

/**
 * `center` becomes "none", which keeps the picture at its natural size.
 */
const FITS = { contain: "contain", cover: "cover", stretch: "fill", center: "none" } as const;

export interface ImageProps extends Omit<KitProps<"img">, "src" | "alt"> {
  /** The address of the picture. */
  source: string;
  /** How it fills its box. */
  resizeMode?: keyof typeof FITS;
}

/** Decoration, unless it has an `accessibilityLabel`. */
export function Image({
  source,
  resizeMode = "cover",
  accessibilityLabel = "",
  className,
  ...props
}: ImageProps) {
  // `style` is taken out so that a caller's `objectFit` can override the one from `resizeMode`.
  const { style, ...attributes } = useElementProps<"img">(props);
  return (
    <img
      {...attributes}
      src={source}
      alt={accessibilityLabel}
      draggable={false}
      className={joinClasses(styles.image, className)}
      style={{ objectFit: FITS[resizeMode], ...style }}
    />
  );
}
