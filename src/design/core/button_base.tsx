/*
 * Draws a button, or a link when there is an `href` or a `to`, and sends presses on a `to` link
 * through the app's own history. Both forms share one set of props, in which the caller's
 * `onClick` has gone through `useTrackedClick`. `addressOf` gives a `to` link a real address,
 * which the browser needs to open it in a new tab.
 */
import type { ComponentProps, MouseEvent } from "react";
import { queryPreservingHistory, type Destination } from "../../core/routing/history";
import { inNewTab, opensHere } from "../../core/utils/open_url";
import { safeHref } from "../../core/utils/safe_href";
import styles from "./button_base.module.css";
import { joinClasses } from "./join_classes";
import { useTrackedClick, type Tracked } from "./tracked";

type LinkProps = Pick<ComponentProps<"a">, "href" | "target" | "download">;

export interface ButtonBaseProps
  extends Tracked, LinkProps, Omit<ComponentProps<"button">, "color" | "onClick"> {
  onClick?: (event: MouseEvent<HTMLElement>) => void;
  /** Leads to another screen without loading the page again. */
  to?: Destination;
}

/**
 * Missing parts count as empty: a pathname "/a" with a search "?b=1" and no hash gives "/a?b=1".
 */
function addressOf(to: Destination): string {
  if (typeof to === "string") return to;
  return `${to.pathname ?? ""}${to.search ?? ""}${to.hash ?? ""}`;
}

/** The bare surface that one presses. With an address it is a link. */
export function ButtonBase({
  instrument,
  eventProperties,
  testId,
  to,
  href = to && addressOf(to),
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
  // Set because HTML would make it a submit button within a form; a `type` among the props still
  // wins.
  if (href === undefined) return <button type="button" {...shared} />;

  // Anchors have no `disabled`, so it is taken out here and expressed below by dropping the
  // address and the handler.
  const { disabled, children, ...link } = shared as ComponentProps<"a"> & { disabled?: boolean };
  const follow = (event: MouseEvent<HTMLAnchorElement>) => {
    link.onClick?.(event);
    // Without `to`, or when `opensHere` declines, the browser follows the `href` itself.
    if (!to || !opensHere(event, target)) return;
    event.preventDefault();
    queryPreservingHistory.push(to);
  };
  return (
    <a
      {...link}
      // A link without an address can't be followed, nor reached with the keyboard.
      href={disabled ? undefined : safeHref(href)}
      onClick={disabled ? undefined : follow}
      aria-disabled={disabled}
      target={target}
      download={download}
      rel={target === "_blank" ? inNewTab(href).rel : undefined}
    >
      {children}
    </a>
  );
}
