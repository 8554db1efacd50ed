import type { ReactNode } from "react";
import { lazyOr } from "../../core/utils/load_on_demand";
import { Drawer } from "./drawer";
import type { PopoverOrigin } from "./menu";

export interface PopoverProps {
  open: boolean;
  onClose?: () => void;
  anchorEl?: Element | null;
  anchorOrigin?: PopoverOrigin;
  transformOrigin?: PopoverOrigin;
  className?: string;
  testId?: string;
  "aria-label"?: string;
  children: ReactNode;
}

const PopoverPopup = lazyOr(() => import("./popover_popup"), BottomPopover);

/** A small piece of paper beside what it belongs to. */
export function Popover({ open, ...props }: PopoverProps) {
  return open && <PopoverPopup {...props} />;
}

/** In its place when its script is out of reach. */
function BottomPopover({ className, children, ...props }: Omit<PopoverProps, "open">) {
  return (
    <Drawer open anchor="bottom" onClose={props.onClose} testId={props.testId} paperClassName={className}>
      {children}
    </Drawer>
  );
}
