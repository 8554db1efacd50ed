import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { BottomSheet } from "../../design/kit/bottom_sheet";
import { canvasLinkUtils, ExternalLinkInput } from "../../canvas";
import { useEditor } from "../editor_context";
import { sheetHeight } from "../pickers/picker_sheet";
import styles from "./link_adder_modal.module.css";
import { placeLink } from "./place_link";

/** Asks for the address of a web page, and puts its picture onto the page. */
export const LinkAdderModal = observer(function LinkAdderModal() {
  const editor = useEditor();
  const { width, height } = editor.canvas.contentDimensions!;
  const content = useRef<HTMLDivElement>(null);
  const insert = async (address: string, isStillWanted: () => boolean) => {
    const details = await placeLink(editor, address, isStillWanted);
    // Somebody may have closed this sheet, and write in another one by now.
    const isOpen = content.current !== null && isStillWanted();
    if (isOpen && !canvasLinkUtils.isRefused(details)) editor.closeOverlay();
    return details;
  };
  return (
    <BottomSheet aria-label="Link" width={width} onOutsideClick={() => editor.closeOverlay()}>
      <div ref={content} className={styles.content} style={{ minHeight: sheetHeight({ height }) }}>
        <ExternalLinkInput
          autoFocus
          width={0.75 * width - 60}
          onInsertExternalLink={insert}
          onRemove={() => {}}
        />
      </div>
    </BottomSheet>
  );
});
