import { deviceInfo } from "../../core/environment/device_info";
import type { Flags } from "../../core/flags/flags";
import { Table, TableCell } from "../../design/core/table";
import { KEYBOARD_SHORTCUTS as keys, type KeyboardShortcut } from "./keyboard_shortcuts";
import styles from "./keyboard_shortcuts_list.module.css";

interface Section {
  title: string;
  shortcuts: KeyboardShortcut[];
}

interface KeyboardShortcutsListProps {
  flags: Flags;
  isMultipagePost: boolean;
}

export function KeyboardShortcutsList({ flags, isMultipagePost }: KeyboardShortcutsListProps) {
  const canLockSize = flags.isOn("enable-lock-size");
  const canCopyPages = flags.isOn("enable-copy-paste-item-page");
  const sections: Section[] = [
    {
      title: "With objects",
      shortcuts: [
        keys.duplicateObject,
        keys.bringToFront,
        keys.bringForward,
        keys.sendBackward,
        keys.sendToBack,
        keys.addLink,
        keys.lockUnlock,
        ...(canLockSize ? [keys.lockSize] : []),
        keys.rotateObject,
        keys.move,
        keys.deleteObject,
        keys.copy,
        keys.cut,
        keys.paste,
      ],
    },
    {
      title: "Tools",
      shortcuts: [
        keys.addTextLabel,
        keys.drawAndRecord,
        keys.takePicture,
        keys.takeVideo,
        keys.upload,
        keys.openShapePicker,
        keys.openShortcutPicker,
        keys.openBackgroundPicker,
        keys.hand,
        keys.pen,
        keys.pencil,
        keys.highlighter,
        keys.glowPen,
        keys.eraser,
        keys.eraseAllDrawing,
        keys.increaseDecreasePenSize,
      ],
    },
    {
      title: "Navigation",
      shortcuts: [
        keys.zoomIn,
        keys.zoomOut,
        keys.pan,
        keys.nextPage,
        keys.previousPage,
        keys.addNewPage,
        keys.duplicatePage,
        ...(canCopyPages ? [keys.copyPage, keys.pastePage] : []),
        ...(isMultipagePost ? [keys.deletePage, keys.deletePageNoConfirm] : []),
        keys.showHideTools,
      ],
    },
  ];
  return (
    <Table>
      {sections.map(({ title, shortcuts }) => (
        <tbody key={title}>
          <tr>
            <TableCell colSpan={2}>
              <h3 className={styles.title}>{title}</h3>
            </TableCell>
          </tr>
          {shortcuts.map(({ name, macOS, pc }) => (
            <tr key={name}>
              <TableCell>{name}</TableCell>
              <TableCell>{deviceInfo.isMacDevice ? macOS : pc}</TableCell>
            </tr>
          ))}
        </tbody>
      ))}
    </Table>
  );
}
