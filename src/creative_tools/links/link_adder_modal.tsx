import { observer } from "mobx-react-lite";
import { BottomSheet } from "../../design/kit/bottom_sheet";
import { ExternalLinkInput } from "../../canvas";
import { useEditor } from "../editor_context";
import { sheetHeight } from "../pickers/picker_sheet";
import styles from "./link_adder_modal.module.css";
import { placeLink } from "./place_link";

/** Asks for the address of a web page, and puts its picture onto the page. */
export const LinkAdderModal = observer(function LinkAdderModal() {
  const editor = useEditor();
  const { width, height } = editor.canvas.contentDimensions!;
  return (
    <BottomSheet aria-label="Link" width={width} onOutsideClick={() => editor.closeOverlay()}>
      <div className={styles.content} style={{ minHeight: sheetHeight({ height }) }}>
        <ExternalLinkInput
          autoFocus
          width={0.75 * width - 60}
          onInsertExternalLink={(address, isStillWanted) => placeLink(editor, address, isStillWanted)}
          onRemove={() => {}}
        />
      </div>
    </BottomSheet>
  );
});
