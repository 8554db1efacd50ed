/*
 * Holds the content of a picker in a bottom sheet as wide as the measured page area, and scrolls
 * what does not fit. A press outside first closes the overlay in the editor and then tells the
 * picker.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { BottomSheet } from "../../design/kit/bottom_sheet";
import { ScrollView } from "../../design/layout/view";
import { useEditor } from "../editor_context";
import styles from "./pickers.module.css";

interface Props {
  label: string;
  onClose?: () => void;
  children: ReactNode;
}

/** Covers the lower half of the page, and stays open for several choices. */
export const PickerSheet = observer(function PickerSheet({ label, onClose, children }: Props) {
  const editor = useEditor();
  const { width } = editor.canvas.contentDimensions!;
  return (
    <BottomSheet
      aria-label={label}
      width={width}
      onOutsideClick={() => {
        editor.closeOverlay();
        onClose?.();
      }}
    >
      <ScrollView className={styles.scroll} style={{ height: sheetHeight(editor.canvas.contentDimensions!) }}>
        {children}
      </ScrollView>
    </BottomSheet>
  );
});

export function sheetHeight({ height }: { height: number }): number {
  // A height of 800 gives 400; a height of 0 falls back to 300.
  return height / 2 || 300;
}
