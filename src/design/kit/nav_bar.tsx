import { Children, isValidElement, type ReactNode } from "react";
import { LinearProgress } from "../core/linear_progress";
import type { KitProps } from "../layout/kit_props";
import type { Variants } from "../layout/size_class";
import { StyleSheet } from "../layout/style_sheet";
import { View } from "../layout/view";
import { Colors } from "../theme/colors";
import styles from "./nav_bar.module.css";

/** Children's fingers need 48, and a round button some room around it. */
const navBarHeights = { small: 55, medium: 55, large: 60 } satisfies Variants<number>;

const sizes = StyleSheet.create({
  bar: {
    small: { height: navBarHeights.small },
    medium: { height: navBarHeights.medium },
    large: { height: navBarHeights.large },
  },
});

interface NavBarProps {
  /** Of the bar itself. */
  color?: string;
  /** From 0 to 1; a line along the bottom shows it. */
  progress?: number;
  progressColor?: string;
  progressBackgroundColor?: string;
  isProgressBarFlashing?: boolean;
  /** `NavBar.Left`, `NavBar.Center` and `NavBar.Right`. */
  children?: ReactNode;
}

/** The bar over a canvas, a camera or a dialog of the editor. Screens say theirs in `console/frame`. */
export function NavBar({
  color = Colors.white,
  progress,
  progressColor = Colors.primary,
  progressBackgroundColor = Colors.border,
  isProgressBarFlashing,
  children,
}: NavBarProps) {
  if (import.meta.env.DEV) checkGroups(children);
  return (
    <View testID=":nav-bar" style={{ backgroundColor: color }}>
      {/* First, so that it lies behind the buttons: on phones they are as high as the bar. */}
      {progress != null && (
        <LinearProgress
          isEdge
          value={100 * progress}
          colors={[isProgressBarFlashing ? Colors.white : progressColor, progressBackgroundColor]}
          className={isProgressBarFlashing ? styles.flashing : undefined}
        />
      )}
      <View className={styles.bar} style={sizes.bar}>
        {children}
      </View>
    </View>
  );
}

function Left(props: KitProps<"div">) {
  return <View {...props} className={styles.left} />;
}

function Center(props: KitProps<"div">) {
  return <View {...props} className={styles.center} />;
}

function Right(props: KitProps<"div">) {
  return <View {...props} className={styles.right} />;
}

NavBar.Left = Left;
NavBar.Center = Center;
NavBar.Right = Right;

function checkGroups(children: ReactNode): void {
  const groups: unknown[] = [Left, Center, Right];
  for (const child of Children.toArray(children)) {
    const kind = isValidElement(child) ? child.type : typeof child;
    if (groups.includes(kind)) continue;
    const name = typeof kind === "function" ? kind.name : String(kind);
    console.error(
      `NavBar children must be one of the following values: [NavBar.Left, NavBar.Right, NavBar.Center] but was instead: ${name}`,
    );
  }
}
