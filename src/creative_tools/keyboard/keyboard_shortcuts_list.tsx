/*
 * Renders the shortcut help as one table with a body for each group. A function builds the groups
 * from the flags and the number of pages, leaving false in place of a shortcut that doesn't apply.
 * The component drops those, then picks the text for the device at hand. Group titles and shortcut
 * names double as React keys, so titles must be unique, and names unique within their group.
 */
import { deviceInfo } from "../../core/environment/device_info";
import type { Flags } from "../../core/flags/flags";
import { Table, TableCell } from "../../design/core/table";
import styles from "./keyboard_shortcuts_list.module.css";

/** On other computers the keys may be called otherwise. */
type Shortcut = [name: string, onMac: string, elsewhere?: string];

/**
 * Both values only decide which rows appear; they don't change what a key does.
 */
interface Props {
  flags: Flags;
  isMultipagePost: boolean;
}

/** What the help says. The keys themselves are bound where their commands are. */
function shortcutsFor({ flags, isMultipagePost }: Props): Record<string, (Shortcut | false)[]> {
  // One flag governs both the copy and the paste row, so they come and go together.
  const canCopyPages = flags.isOn("enable-copy-paste-item-page");
  // A condition in front of a row yields either the row or false. With one page, for example, both
  // rows about deleting a page become false and are filtered out before rendering.
  return {
    "With objects": [
      ["Duplicate", "⌘D", "Ctrl+D"],
      ["Bring To Front", "⌘+Shift+↑", "Ctrl+Shift+↑"],
      ["Bring Forward", "⌘+↑", "Ctrl+↑"],
      ["Send Backward", "⌘+↓", "Ctrl+↓"],
      ["Send To Back", "⌘+Shift+↓", "Ctrl+Shift+↓"],
      ["Add Link", "⌘K", "Ctrl+K"],
      ["Lock/Unlock", "⌘+Shift+L", "Ctrl+Shift+L"],
      flags.isOn("enable-lock-size") && ["Lock Size / Unlock Size", "⌘+Shift+M", "Ctrl+Shift+M"],
      ["Rotate CW/CCW", "⌘→ / ⌘←", "Alt+→ / Alt+←"],
      ["Move", "↑ / ↓ / → / ←"],
      ["Delete Object", "Delete", "Delete or Backspace"],
      ["Copy", "⌘C", "Ctrl+C"],
      ["Cut", "⌘X", "Ctrl+X"],
      ["Paste", "⌘V", "Ctrl+V"],
    ],
    Tools: [
      ["Add Text Label", "T"],
      ["Draw and Record", "R"],
      ["Take Picture", "C"],
      ["Take Video", "V"],
      ["Upload", "U"],
      ["Open Shape Picker", "S"],
      ["Open Shortcut Picker", "D"],
      ["Open Background Picker", "B"],
      ["Hand", "H"],
      ["Pen", "M"],
      ["Pencil", "P"],
      ["Highlighter", "L"],
      ["Glow Pen", "G"],
      ["Eraser", "E"],
      ["Erase All Drawing", "⌘+Shift+E", "Ctrl+Shift+E"],
      ["Increase/Decrease Pen Size", "Shift+↑ / Shift+↓"],
    ],
    Navigation: [
      ["Zoom In", "+ or ="],
      ["Zoom Out", "-"],
      ["Pan", "↑ / ↓ / → / ←"],
      ["Next Page", "↓ / →"],
      ["Previous Page", "↑ / ←"],
      ["Add New Page", "Control+M", "Ctrl+M"],
      ["Duplicate Page", "⌘+Shift+D", "Ctrl+Shift+D"],
      canCopyPages && ["Copy Page (with page focused)", "⌘+C", "Ctrl+C"],
      canCopyPages && ["Paste Page", "⌘+V", "Ctrl+V"],
      isMultipagePost && ["Delete Page (with page focused)", "Delete", "Delete or Backspace"],
      isMultipagePost && ["Delete Page (No Confirmation)", "Shift+Delete"],
      ["Show/Hide Tools", "`"],
    ],
  };
}

/**
 * A missing third element falls back to the second: ["Hand", "H"] shows "H" on every device, while
 * ["Copy", "⌘C", "Ctrl+C"] shows "⌘C" on a Mac and "Ctrl+C" elsewhere. The filter has to come
 * before the map, since false can't be taken apart as a tuple.
 */
export function KeyboardShortcutsList(props: Props) {
  return (
    <Table>
      {Object.entries(shortcutsFor(props)).map(([title, shortcuts]) => (
        <tbody key={title}>
          <tr>
            <TableCell colSpan={2}>
              <h3 className={styles.title}>{title}</h3>
            </TableCell>
          </tr>
          {shortcuts
            .filter((shortcut) => shortcut !== false)
            .map(([name, onMac, elsewhere = onMac]) => (
              <tr key={name}>
                <TableCell>{name}</TableCell>
                <TableCell>{deviceInfo.isMacDevice ? onMac : elsewhere}</TableCell>
              </tr>
            ))}
        </tbody>
      ))}
    </Table>
  );
}
