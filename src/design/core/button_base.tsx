import type { ComponentProps, MouseEvent } from "react";
import { safeHref } from "../../core/utils/safe_href";
import styles from "./button_base.module.css";
import { joinClasses } from "./palette";
import { useTrackedClick, type Tracked } from "./tracked";

type LinkProps = Pick<ComponentProps<"a">, "href" | "target" | "download">;

export interface ButtonBaseProps
  extends Tracked, LinkProps, Omit<ComponentProps<"button">, "color" | "onClick"> {
  onClick?: (event: MouseEvent<HTMLElement>) => void;
}

/** The bare surface that one presses. With an address it is a link. */
export function ButtonBase({
  instrument,
  eventProperties,
  testId,
  href,
  target,
  download,
  className,
  onClick,
  ...props
}: ButtonBaseProps) {
  const shared = {
    ...props,
    className: joinClasses(styles.base, className),
    "data-testid": testId,
    onClick: useTrackedClick({ instrument, eventProperties, onClick }),
  };
  if (href === undefined) return <button type="button" {...shared} />;
  const { disabled, children, ...link } = shared as ComponentProps<"a"> & { disabled?: boolean };
  return (
    <a
      {...link}
      // A link without an address can't be followed, nor reached with the keyboard.
      href={disabled ? undefined : safeHref(href)}
      onClick={disabled ? undefined : link.onClick}
      aria-disabled={disabled}
      target={target}
      download={download}
      rel={target === "_blank" ? "noopener noreferrer" : undefined}
    >
      {children}
    </a>
  );
}
