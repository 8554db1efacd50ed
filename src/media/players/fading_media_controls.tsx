import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState, type PointerEvent, type ReactNode } from "react";
import { joinClasses } from "../../design/core/join_classes";
import styles from "./fading_media_controls.module.css";
import { useMediaPlayer } from "./media_player";

const IDLE_MS = 3000;

/** Shows its controls over a film while they are of use: it rests, or somebody moves, presses or uses the keyboard. */
export const FadingMediaControls = observer(function FadingMediaControls({
  children,
}: {
  children: ReactNode;
}) {
  const { paused } = useMediaPlayer();
  const [isIdle, setIdle] = useState(false);
  const [isPointerOver, setPointerOver] = useState(true);
  const [hasFocus, setFocus] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const stayAwake = () => {
    setIdle(false);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setIdle(true), IDLE_MS);
  };
  const wake = () => {
    setPointerOver(true);
    stayAwake();
  };
  // On a slow line it takes a film longer than that to begin.
  useEffect(() => {
    stayAwake();
    return () => clearTimeout(timer.current);
  }, [paused]);

  const isVisible = paused || hasFocus || (isPointerOver && !isIdle);
  const onlyMouse = (react: () => void) => (event: PointerEvent) => {
    if (event.pointerType === "mouse") react();
  };
  return (
    // eslint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events -- it only watches
    <div
      className={styles.area}
      // Also without a move: what guards against a second press has covered the film for a moment.
      onPointerEnter={onlyMouse(() => setPointerOver(true))}
      onPointerMove={onlyMouse(wake)}
      onPointerLeave={onlyMouse(() => {
        setPointerOver(false);
        setFocus(false);
      })}
      onPointerDown={() => isVisible && wake()}
      // What brings hidden controls back must not press one of them: a finger's click comes last of all.
      onClick={wake}
      onFocus={(event) => setFocus(event.target.matches(":focus-visible"))}
      onBlur={() => setFocus(false)}
    >
      <div className={joinClasses(styles.controls, !isVisible && styles.hidden)}>{children}</div>
    </div>
  );
});
