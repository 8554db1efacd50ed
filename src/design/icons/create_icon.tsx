import type { ReactNode, SVGProps } from "react";
import styles from "./create_icon.module.css";

export interface IconProps extends Omit<SVGProps<SVGSVGElement>, "ref"> {
  /** Width and height; 20 and 24 look best. */
  size?: number | string;
  /** Icons take the colour of their text unless told otherwise. */
  color?: string;
  /** Names the icon to screen readers. Leave it out where a text beside it says the same. */
  title?: string;
}

export type Icon = (props: IconProps) => ReactNode;

/** For the part of an icon that does the work. */
export const solid = { fill: "currentColor", stroke: "none" } as const;

/**
 * Draw on a grid of 24, between 3 and 21, with lines of 2 and corners of 2.5. A directional icon points to what
 * comes before or after, and turns round in languages that are read from right to left.
 */
export function createIcon(
  shapes: ReactNode,
  {
    viewBox: ownViewBox = "0 0 24 24",
    isDirectional = false,
  }: { viewBox?: string; isDirectional?: boolean } = {},
): Icon {
  const ownClass = isDirectional ? styles.directional : styles.icon;
  return function SvgIcon({ size = 24, title, viewBox = ownViewBox, className, ...props }) {
    return (
      <svg
        viewBox={viewBox}
        width={size}
        height={size}
        fill="none"
        stroke="currentColor"
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
        role={title ? "img" : undefined}
        aria-hidden={title ? undefined : true}
        focusable={false}
        {...props}
        className={className ? `${ownClass} ${className}` : ownClass}
      >
        {title && <title>{title}</title>}
        {shapes}
      </svg>
    );
  };
}
