import { useEffect, useEffectEvent, useRef, type ReactNode } from "react";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { isSecondPress } from "../../design/gestures/second_press";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import styles from "./paging_view.module.css";

interface PagingViewProps {
  /** Of all pages, loaded or not. */
  count: number;
  index: number;
  onTurn: (index: number) => void;
  /** Until one points at them. */
  hasNarrowButtons?: boolean;
  /** The page on show. */
  children: ReactNode;
}

/** Shows one of several things, with buttons and arrow keys to turn from each to the next, and round again. */
export function PagingView({ count, index, onTurn, hasNarrowButtons, children }: PagingViewProps) {
  const view = useRef<HTMLDivElement>(null);
  const hasControls = count > 1;
  const turn = (step: number) => onTurn((index + step + count) % count);
  const press = (step: number) => () => {
    // Of two pages each press shows the other one.
    if (count > 2 || !isSecondPress()) turn(step);
  };
  useArrowKeys(view, turn, hasControls);
  const isPhone = deviceInfo.isMobileBrowser || isMobileWebviewApp();
  const buttonClass = joinClasses(
    styles.turn,
    isPhone && styles.phone,
    hasNarrowButtons && !deviceInfo.isTouchEnabled && styles.narrow,
  );
  return (
    <div ref={view} className={joinClasses(styles.view, hasControls && styles.turnable)}>
      {children}
      {hasControls && (
        <>
          <ButtonBase
            testId=":prev-page"
            aria-label="previous page"
            instrument="PostPrevPage"
            className={joinClasses(buttonClass, styles.previous)}
            onClick={press(-1)}
          >
            <Left size={24} />
          </ButtonBase>
          <ButtonBase
            testId=":next-page"
            aria-label="next page"
            instrument="PostNextPage"
            className={joinClasses(buttonClass, styles.next)}
            onClick={press(1)}
          >
            <Right size={24} />
          </ButtonBase>
          <span
            // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- "1 / 3" alone says little to the ear
            role="img"
            data-testid=":page-indicator"
            aria-label={`Page ${index + 1} of ${count}`}
            className={joinClasses(styles.indicator, isPhone && styles.phone)}
          >
            {index + 1} / {count}
          </span>
        </>
      )}
    </div>
  );
}

const KEYS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

/** One key turns everything that can be turned and is in sight; in a dialog only what is in the dialog. */
function useArrowKeys(
  view: React.RefObject<HTMLElement | null>,
  turn: (step: number) => void,
  isOn: boolean,
): void {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const step = KEYS[event.key];
    const hasModifier = event.ctrlKey || event.metaKey || event.altKey || event.shiftKey;
    const target = event.target as HTMLElement;
    if (!step || hasModifier || event.defaultPrevented || !view.current) return;
    if (target.isContentEditable || target.closest("input, select, textarea, video, audio")) return;
    // The focus is nowhere when the button that had it has gone.
    const focused =
      target.closest("[data-overlay]") ?? [...document.querySelectorAll("dialog:modal")].at(-1) ?? null;
    const isHere = focused === view.current.closest("[data-overlay]");
    const { top, bottom } = view.current.getBoundingClientRect();
    if (isHere && bottom > 0 && top < window.innerHeight) turn(step);
  });
  useEffect(() => {
    if (!isOn) return undefined;
    const onKeyDown = (event: KeyboardEvent) => press(event);
    document.addEventListener("keydown", onKeyDown);
    return () => document.removeEventListener("keydown", onKeyDown);
  }, [isOn]);
}
