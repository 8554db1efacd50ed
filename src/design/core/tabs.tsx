import { Tabs as BaseTabs } from "@base-ui/react/tabs";
import type { ReactNode } from "react";
import { joinClasses } from "./palette";
import styles from "./tabs.module.css";
import { useTrackedClick, type Tracked } from "./tracked";

export interface TabsProps<Value extends string | number> {
  value: Value;
  onChange: (value: Value) => void;
  "aria-label"?: string;
  /** All tabs share the width. */
  fullWidth?: boolean;
  className?: string;
  /** `Tab`s. */
  children: ReactNode;
}

/** Switches between views of one thing; the arrow keys go from tab to tab. */
export function Tabs<Value extends string | number>({
  value,
  onChange,
  fullWidth,
  className,
  children,
  ...props
}: TabsProps<Value>) {
  return (
    <BaseTabs.Root value={value} onValueChange={(next) => onChange(next as Value)}>
      <BaseTabs.List
        {...props}
        className={joinClasses(styles.tabs, fullWidth && styles.fullWidth, className)}
      >
        {children}
        <BaseTabs.Indicator className={styles.stroke} />
      </BaseTabs.List>
    </BaseTabs.Root>
  );
}

export interface TabProps extends Tracked {
  value: string | number;
  label: ReactNode;
  icon?: ReactNode;
  disabled?: boolean;
  onClick?: () => void;
}

export function Tab({ value, label, icon, disabled, testId, ...tracked }: TabProps) {
  return (
    <BaseTabs.Tab
      value={value}
      disabled={disabled}
      data-testid={testId}
      onClick={useTrackedClick(tracked)}
      className={styles.tab}
    >
      {icon}
      {label}
    </BaseTabs.Tab>
  );
}
