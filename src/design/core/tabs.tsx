import { Tabs as BaseTabs } from "@base-ui/react/tabs";
import { useEffect, useRef, type ReactNode } from "react";
import { joinClasses } from "./join_classes";
import styles from "./tabs.module.css";
import { useTrackedClick, type Tracked } from "./tracked";

interface TabsProps<Value extends string | number> {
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
  const list = useRef<HTMLDivElement>(null);
  // On a phone there may be more tabs than fit: the one on show stands in the middle.
  useEffect(() => {
    const tab = list.current?.querySelector("[data-active]");
    if (!list.current || !tab) return;
    const [row, own] = [list.current, tab].map((element) => element.getBoundingClientRect());
    list.current.scrollBy({ left: own!.left + own!.width / 2 - row!.left - row!.width / 2 });
  }, [value]);
  return (
    <BaseTabs.Root value={value} onValueChange={(next) => onChange(next as Value)}>
      <BaseTabs.List
        {...props}
        ref={list}
        className={joinClasses(styles.tabs, fullWidth && styles.fullWidth, className)}
      >
        {children}
        <BaseTabs.Indicator className={styles.stroke} />
      </BaseTabs.List>
    </BaseTabs.Root>
  );
}

interface TabProps extends Tracked {
  value: string | number;
  label: ReactNode;
  onClick?: () => void;
}

export function Tab({ value, label, testId, ...tracked }: TabProps) {
  return (
    <BaseTabs.Tab
      value={value}
      data-testid={testId}
      onClick={useTrackedClick(tracked)}
      className={styles.tab}
    >
      {label}
    </BaseTabs.Tab>
  );
}
