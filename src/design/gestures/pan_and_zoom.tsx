import { useEffect, useRef, useState, type ReactNode } from "react";
import { attachZoom } from "./attach_zoom";
import styles from "./pan_and_zoom.module.css";

/** Content learns of the zoom a moment late, so that the pinch itself doesn't count as one of its swipes. */
const ZOOMED_DELAY = 100;

interface PanAndZoomProps {
  children: ReactNode | ((isZoomed: boolean) => ReactNode);
}

/** Two fingers or a double tap enlarge the content up to three times; then it can be moved about. */
export function PanAndZoom({ children }: PanAndZoomProps) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const [isZoomed, setIsZoomed] = useState(false);

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const detach = attachZoom(box.current!, content.current!, (zoomed) => {
      clearTimeout(timer);
      timer = setTimeout(() => setIsZoomed(zoomed), ZOOMED_DELAY);
    });
    return () => {
      clearTimeout(timer);
      detach();
    };
  }, []);

  return (
    <div ref={box} className={styles.box}>
      <div ref={content} className={styles.content}>
        {typeof children === "function" ? children(isZoomed) : children}
      </div>
    </div>
  );
}
