import { useEffect, useEffectEvent, type CSSProperties, type ReactNode } from "react";
import { FloatingLayer } from "../overlays/floating_layer";
import { joinClasses } from "./join_classes";
import styles from "./snackbar.module.css";

interface SnackbarProps {
  open: boolean;
  /** Asked when its time is over, and by a press elsewhere. */
  onClose?: (reason: "timeout" | "clickaway") => void;
  /** In milliseconds. Without it, it stays. */
  autoHideDuration?: number;
  anchorOrigin?: { vertical: "top" | "bottom"; horizontal: "left" | "center" | "right" };
  message?: ReactNode;
  testId?: string;
  style?: CSSProperties;
  /** In place of the pill with the message, such as an `Alert`. */
  children?: ReactNode;
}

/** Short news at an edge of the window. It takes no focus, so don't ask anything that matters. */
export function Snackbar({ open, ...props }: SnackbarProps) {
  return open && <OpenSnackbar {...props} />;
}

function OpenSnackbar({
  onClose,
  autoHideDuration,
  anchorOrigin = { vertical: "bottom", horizontal: "center" },
  message,
  testId,
  style,
  children,
}: Omit<SnackbarProps, "open">) {
  const close = useEffectEvent((reason: "timeout" | "clickaway") => onClose?.(reason));
  useEffect(() => {
    if (autoHideDuration === undefined) return;
    const timer = setTimeout(() => close("timeout"), autoHideDuration);
    return () => clearTimeout(timer);
  }, [autoHideDuration]);
  useEffect(() => {
    const onPress = (event: PointerEvent) => {
      if (!(event.target as Element).closest(`.${styles.bar}`)) close("clickaway");
    };
    document.addEventListener("pointerdown", onPress, true);
    return () => document.removeEventListener("pointerdown", onPress, true);
  }, []);
  return (
    <FloatingLayer className={joinClasses(styles[anchorOrigin.vertical], styles[anchorOrigin.horizontal])}>
      <output data-testid={testId} className={styles.bar} style={style}>
        {children ?? <div className={styles.pill}>{message}</div>}
      </output>
    </FloatingLayer>
  );
}
