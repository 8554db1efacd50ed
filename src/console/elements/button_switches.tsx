/*
 * Draws a row of buttons of which one is marked as the view that shows. Both switches leave the
 * choice to their caller: a press only calls the handler passed in, and the mark moves once the
 * caller hands down new conditions. The two share Choice, which turns its isActive into the
 * pressed state and the style.
 */
import type { ReactNode } from "react";
import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { Calendar } from "../../design/icons/calendar";
import { List } from "../../design/icons/list";
import styles from "./button_switches.module.css";

/**
 * The keys are also the type of iconLeft and iconRight, so an icon added here can be named by
 * callers at once.
 */
const ICONS = { list: List, calendar: Calendar };

interface IconButtonSwitchProps {
  iconLeft: keyof typeof ICONS;
  iconRight: keyof typeof ICONS;
  labelLeft: string;
  labelRight: string;
  /** The buttons don't change it themselves. */
  isLeftButtonActive: boolean;
  onLeftClick: () => void;
  onRightClick: () => void;
}

/** Switches between two views of the same things. */
export function IconButtonSwitch({
  iconLeft,
  iconRight,
  labelLeft,
  labelRight,
  isLeftButtonActive,
  onLeftClick,
  onRightClick,
}: IconButtonSwitchProps) {
  // The names begin with a capital because JSX takes a lower-case tag for an HTML element.
  const [LeftIcon, RightIcon] = [ICONS[iconLeft], ICONS[iconRight]];
  return (
    <div className={styles.switch}>
      <Choice isActive={isLeftButtonActive} aria-label={labelLeft} onClick={onLeftClick}>
        <LeftIcon size={20} />
      </Choice>
      <Choice isActive={!isLeftButtonActive} aria-label={labelRight} onClick={onRightClick}>
        <RightIcon size={20} />
      </Choice>
    </div>
  );
}

interface TextButtonSwitchProps {
  textLabelLeft: string;
  /** With it there are three. */
  textLabelCenter?: string;
  textLabelRight: string;
  /**
   * When this and the centre condition both hold, no button is marked: left requires that centre
   * is false, centre requires that left is false, and right requires both to be false.
   */
  leftLabelActiveCondition: boolean;
  /**
   * Counts even without a centre label: if it is true then, neither of the two buttons drawn is
   * marked.
   */
  centerLabelActiveCondition?: boolean;
  onLeftClick: () => void;
  /**
   * Is only reached when textLabelCenter is given, as the centre button isn't drawn otherwise.
   */
  onCenterClick?: () => void;
  onRightClick: () => void;
}

/** Switches between two or three lists. The right one shows when neither condition holds. */
export function TextButtonSwitch({
  textLabelLeft,
  textLabelCenter,
  textLabelRight,
  leftLabelActiveCondition: isLeft,
  centerLabelActiveCondition: isCenter = false,
  onLeftClick,
  onCenterClick,
  onRightClick,
}: TextButtonSwitchProps) {
  return (
    <div className={joinClasses(styles.switch, styles.wide)}>
      <Choice isActive={isLeft && !isCenter} onClick={onLeftClick}>
        {textLabelLeft}
      </Choice>
      {textLabelCenter && (
        <Choice isActive={isCenter && !isLeft} onClick={onCenterClick}>
          {textLabelCenter}
        </Choice>
      )}
      <Choice isActive={!isLeft && !isCenter} onClick={onRightClick}>
        {textLabelRight}
      </Choice>
    </div>
  );
}

/**
 * What comes after the spread wins, so an aria-pressed or className passed in is replaced, while
 * handlers and labels go through to ButtonBase.
 */
function Choice({ isActive, ...props }: ButtonBaseProps & { isActive: boolean; children: ReactNode }) {
  return (
    <ButtonBase
      {...props}
      aria-pressed={isActive}
      className={joinClasses(styles.choice, isActive && styles.active)}
    />
  );
}
