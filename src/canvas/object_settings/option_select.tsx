/*
 * Wraps the select of Base UI as a controlled list: the value comes from the parent and a choice
 * goes back through a callback. The options serve twice, once for the label on the closed trigger
 * and once for the entries of the open list. The popup is drawn through a portal into the
 * container that the surrounding overlay provides.
 */
import { Select } from "@base-ui/react/select";
import { Fragment, useContext } from "react";
import { joinClasses } from "../../design/core/join_classes";
import { Check } from "../../design/icons/check";
import { DownArrow } from "../../design/icons/down_arrow";
import { OverlayContainer } from "../../design/overlays/modal";
import { pressBoundary } from "../../design/overlays/press_boundary";
import styles from "./option_select.module.css";

/**
 * Values must differ within a list, because they also serve as the React keys of the entries.
 */
interface SelectableOption<Value> {
  value: Value;
  label: string;
  /** Stands below the label while the list is open. */
  description?: string;
  /** A line follows. */
  endsGroup?: boolean;
}

/**
 * The id and the ARIA names are handed on to the trigger, the element that takes the focus, so a
 * label refers to that and not to the popup.
 */
export interface OptionSelectProps<Value> {
  value: Value;
  options: readonly SelectableOption<Value>[];
  onUpdate: (value: Value) => void;
  disabled?: boolean;
  id?: string;
  testId?: string;
  className?: string;
  "aria-label"?: string;
  "aria-labelledby"?: string;
}

/** A list to choose from whose entries can be explained, which the browser's own can't. */
export function OptionSelect<Value extends string | number>({
  value,
  options,
  onUpdate,
  disabled,
  testId,
  className,
  ...trigger
}: OptionSelectProps<Value>) {
  // Passing the options as items lets the trigger show the label of the value, such as a
  // language's name instead of its code. Base UI can report null when nothing is chosen, which is
  // held back so that the callback gets real values only; 0 and an empty string still pass. The
  // popup is placed 4 pixels from the trigger and doesn't lay the chosen entry over it.
  return (
    <Select.Root
      items={options}
      value={value}
      disabled={disabled}
      onValueChange={(chosen) => chosen !== null && onUpdate(chosen)}
    >
      <Select.Trigger {...trigger} data-testid={testId} className={joinClasses(styles.trigger, className)}>
        <Select.Value className={styles.value} />
        <Select.Icon className={styles.icon}>
          <DownArrow size={16} />
        </Select.Icon>
      </Select.Trigger>
      <Select.Portal container={useContext(OverlayContainer)} data-overlay="">
        <Select.Positioner
          {...pressBoundary}
          alignItemWithTrigger={false}
          sideOffset={4}
          className={styles.positioner}
        >
          <Select.Popup className={styles.popup}>
            {options.map(({ value: option, label, description, endsGroup }) => (
              <Fragment key={option}>
                <Select.Item value={option} className={styles.option}>
                  <span>
                    <Select.ItemText>{label}</Select.ItemText>
                    {description && <span className={styles.description}>{description}</span>}
                  </span>
                  <Select.ItemIndicator>
                    <Check size={16} />
                  </Select.ItemIndicator>
                </Select.Item>
                {endsGroup && <Select.Separator className={styles.line} />}
              </Fragment>
            ))}
          </Select.Popup>
        </Select.Positioner>
      </Select.Portal>
    </Select.Root>
  );
}
