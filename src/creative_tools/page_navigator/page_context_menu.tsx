/*
 * Shows the menu of the current page inside the drawer and runs what is chosen from it. A fixed
 * table holds each option with its condition and its action, both of which get the editor store.
 * The conditions are checked while rendering, and the options that pass are listed in the order of
 * the table. The place is worked out from the measured button and drawer. Escape, a click outside
 * and a choice each close the menu through the navigator, but treat the focus differently.
 */
import { use } from "react";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { scriptOnDemand } from "../../core/utils/load_on_demand";
import { withScript } from "../../design/dialogs/with_script";
import { Hotkeys } from "../../design/gestures/hotkeys";
import { useLayer } from "../../design/overlays/layers";
import { OutsideClick } from "../../design/overlays/outside_click";
import { SizeClassContext } from "../../design/layout/size_class";
import { ImageAssets } from "../../design/pictures/image_assets";
import { ContextMenuOptions, type ContextMenuItem } from "../../canvas";
import { canCopyPastePage, copyPage, PASTE_INSTRUCTIONS } from "../clipboard/page_clipboard";
import { useEditor } from "../editor_context";
import type { EditorStore } from "../editor_store";
import { deletePage, duplicatePage } from "../pages/page_operations";

/**
 * The settings dialog is imported on demand, so its code isn't part of what the drawer needs to
 * start.
 */
const fetchPageSettings = scriptOnDemand(() => import("../pages/page_settings_modal"));

interface PageMenuItem extends ContextMenuItem {
  isShown: (editor: EditorStore) => boolean;
  /**
   * May return a promise, for which the menu doesn't wait.
   */
  run: (editor: EditorStore) => void | Promise<void>;
}

const { Icons } = ImageAssets;

const PAGE_CONTEXT_MENU_OPTIONS: readonly PageMenuItem[] = [
  {
    action: "copy",
    testId: ":page-copy-button",
    text: "Copy Page",
    iconSrc: Icons.copy_black,
    isShown: (editor) => canCopyPastePage(editor) && !isMobileWebviewApp(),
    run(editor) {
      // The message on how to paste is set only when `copyPage` reports success.
      if (copyPage(editor)) editor.pasteInstructionsMessage = PASTE_INSTRUCTIONS;
    },
  },
  {
    action: "duplicate",
    testId: ":page-duplicate-button",
    text: "Duplicate Page",
    iconSrc: Icons.duplicate_black,
    instrument: "CreativeTools:PageOptionsDuplicatePage",
    isShown: () => true,
    run: ({ canvas }) => duplicatePage(canvas),
  },
  {
    action: "showPageSettings",
    testId: ":page-settings-button",
    text: "Page Settings",
    iconSrc: Icons.gear_fill_black_small,
    isShown: ({ flags }) => flags.value("canvas-aspect-ratio-behavior") === "editable",
    run: (editor) => withScript(fetchPageSettings, ({ showPageSettings }) => showPageSettings(editor)),
  },
  {
    action: "delete",
    testId: ":page-delete-button",
    text: "Delete Page",
    iconSrc: Icons.delete_red,
    instrument: "CreativeTools:PageOptionsDeletePage",
    isDanger: true,
    isShown: (editor) => editor.canDeletePage,
    run: ({ pages }) => deletePage(pages),
  },
];

const GAP = 5;

interface Props {
  /** What has opened it. */
  button: HTMLElement;
  drawer: Element;
  margin: number;
}

/** Below the page that it belongs to, or above where there is no room. */
export function PageContextMenu({ button, drawer, margin }: Props) {
  const editor = useEditor();
  const { navigator } = editor;
  const goBack = () => {
    navigator.setMenuOpen(false);
    button.focus();
  };
  useLayer(goBack);
  const isSmall = ["xsmall", "small"].includes(use(SizeClassContext).size);
  const options = PAGE_CONTEXT_MENU_OPTIONS.filter(({ isShown }) => isShown(editor));
  // An estimate made before the menu is drawn, as its place is needed in the same render. The 33
  // and 54 are pixels for each row and must follow the real height of the options.
  const height = options.length * (isSmall ? 33 : 54);
  // Both boxes are measured against the viewport, so `area.top` is subtracted below to get a place
  // within the drawer.
  const [box, area] = [button.getBoundingClientRect(), drawer.getBoundingClientRect()];
  const below = box.bottom - area.top + GAP;
  // Take a drawer 600 high at the top of the window, a button from 480 to 500 and three rows of
  // 54: below is 505, and 505 + 162 exceeds 600, so the menu goes to 480 - 162 - 5 = 313.
  const top = below + height > area.height ? box.top - area.top - height - GAP : below;
  return (
    <OutsideClick
      style={{ position: "absolute", top, insetInlineEnd: margin, zIndex: 2 }}
      onOutsideClick={(_, target) => {
        navigator.setMenuOpen(false);
        // A click on a page row leaves the drawer's focus mark as it is; one elsewhere clears it.
        if (target !== "MultipageNavPage") navigator.setFocus(false);
      }}
    >
      <Hotkeys keyName="esc" onKeyDown={goBack} />
      <ContextMenuOptions
        options={options}
        autoFocus
        accessibilityLabel="Page Options"
        style={{ position: "relative" }}
        onSelectAction={(action) => {
          // The menu is closed before the action runs, so a dialog or a changed list of pages
          // doesn't meet it open.
          navigator.setMenuOpen(false);
          navigator.setFocus(false);
          // The action comes from the options passed in above, so the search finds it; names must
          // stay unique in the table, as the first match is run.
          void options.find((option) => option.action === action)!.run(editor);
        }}
      />
    </OutsideClick>
  );
}
