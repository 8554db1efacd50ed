import { Combobox } from "@base-ui/react/combobox";
import { useContext, type ReactNode, type RefObject } from "react";
import { OverlayContainer } from "../overlays/modal";
import styles from "./combobox_popup.module.css";
import { joinClasses } from "./join_classes";
import paper from "./popover.module.css";

interface ComboboxPopupProps {
  /** The field that it lies below, as wide as that. */
  anchor: RefObject<HTMLDivElement | null>;
  className?: string;
  children: ReactNode;
}

/** What the field of a `Combobox` finds, over what stands below it. */
export function ComboboxPopup({ anchor, className, children }: ComboboxPopupProps) {
  const container = useContext(OverlayContainer);
  return (
    <Combobox.Portal container={container}>
      <Combobox.Positioner
        align="start"
        anchor={anchor}
        sideOffset={6}
        className={paper.positioner}
        data-overlay=""
      >
        <Combobox.Popup className={joinClasses(paper.popup, styles.popup, className)}>
          {children}
        </Combobox.Popup>
      </Combobox.Positioner>
    </Combobox.Portal>
  );
}
