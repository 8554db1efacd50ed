/*
 * Shows menus, a popover, tooltips and drawers, each opened by a button. Menus and popover take
 * their place from the button that was pressed, which a small hook remembers; the drawer and the
 * dialog are opened by a value that also says what they show. Choosing an entry in the post menu
 * closes that menu and puts the entry's name into the dialog's title, and the dialog holds the
 * same menu again, to show one on top of the other.
 */
import { useState, type MouseEvent } from "react";
import { Button } from "../../core/button";
import { Dialog, DialogContent, DialogTitle } from "../../core/dialog";
import { Drawer } from "../../core/drawer";
import { IconButton } from "../../core/icon_button";
import { Menu, type MenuProps } from "../../core/menu";
import { MenuDivider, MenuItem } from "../../core/menu_item";
import { Popover } from "../../core/popover";
import { Tooltip } from "../../core/tooltip";
import { AccountSettings } from "../../icons/account_settings";
import { Device } from "../../icons/device";
import { Exit } from "../../icons/exit";
import { Info } from "../../icons/info";
import { States } from "../states";

/**
 * Holds the pressed element and derives from it whether the overlay is open, so that the two can't
 * disagree. The returned props are meant to be spread on a Menu or Popover.
 */
function useAnchor() {
  const [anchorEl, setAnchorEl] = useState<Element | null>(null);
  return {
    // The element that carries the handler is wanted, not an icon or text within it that was hit,
    // hence currentTarget. React sets it just while the handler runs, so it is read here at once.
    open: (event: MouseEvent) => setAnchorEl(event.currentTarget),
    props: { open: anchorEl !== null, anchorEl, onClose: () => setAnchorEl(null) },
  };
}

/**
 * Used twice, on the page and in the dialog. The caller keeps the open state and passes it
 * through, and learns of a choice by the entry's text.
 */
function PostMenu({
  onChoose,
  ...menu
}: Omit<MenuProps, "children"> & { onChoose: (entry: string) => void }) {
  // Takes the entry while rendering and returns the handler for the later click.
  const choose = (entry: string) => () => {
    // A choice doesn't go through the menu's own closing, so it is asked for here; the anchor is
    // cleared before the caller acts on the entry.
    menu.onClose?.();
    onChoose(entry);
  };
  // The label stands after the spread and so wins over one that the caller passes.
  return (
    <Menu {...menu} aria-label="Post">
      <MenuItem onClick={choose("Edit Post")}>Edit Post</MenuItem>
      <MenuItem onClick={choose("Copy & Edit")}>Copy & Edit</MenuItem>
      <MenuItem disabled>Pin to Top</MenuItem>
      <MenuDivider />
      <MenuItem color="error" onClick={choose("Delete Post")}>
        Delete Post
      </MenuItem>
    </Menu>
  );
}

export default function Menus() {
  // One anchor for each overlay, so that opening one leaves the others alone.
  const post = useAnchor();
  const account = useAnchor();
  const popover = useAnchor();
  const inDialog = useAnchor();
  // Both the dialog's title and its open state: the empty string means closed. A choice made
  // within the dialog changes the title and keeps it open.
  const [question, setQuestion] = useState("");
  // Undefined means closed. Closing therefore takes away the side in the same render.
  const [drawer, setDrawer] = useState<"left" | "right" | "bottom">();
  // Counts the clicks that reach the card around the first menu.
  const [pressesAround, setPressesAround] = useState(0);

  return (
    <>
      <States of="Menu">
        {/* eslint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events -- shows that presses in the menu stay there */}
        <div data-testid="card" onClick={() => setPressesAround(pressesAround + 1)}>
          <Button variant="outlined" onClick={post.open}>
            Post, {pressesAround} presses
          </Button>
          <PostMenu {...post.props} onChoose={setQuestion} />
        </div>
        <Button variant="outlined" onClick={account.open}>
          Account
        </Button>
        <Menu {...account.props} aria-label="Account" disableBottomDrawer>
          <MenuItem selected>
            <AccountSettings size={20} /> Account Settings
          </MenuItem>
          <MenuItem>
            <Device size={20} /> Device Information
          </MenuItem>
          <MenuItem color="error">
            <Exit size={20} /> Sign Out
          </MenuItem>
        </Menu>
        <Dialog open={question !== ""} onClose={() => setQuestion("")}>
          <DialogTitle>{question}</DialogTitle>
          <DialogContent>
            <Button variant="outlined" onClick={inDialog.open}>
              A menu in a dialog
            </Button>
            <PostMenu {...inDialog.props} onChoose={setQuestion} />
          </DialogContent>
        </Dialog>
      </States>
      <States of="Popover">
        <Button variant="outlined" onClick={popover.open}>
          Open
        </Button>
        <Popover {...popover.props} aria-label="Details">
          <p style={{ padding: 16 }}>A few words about it, and perhaps a form.</p>
        </Popover>
      </States>
      <States of="Tooltip">
        <Tooltip title="Only teachers see it">
          <IconButton aria-label="Who sees it?">
            <Info />
          </IconButton>
        </Tooltip>
        <Tooltip title="Reading Group: Tuesdays and Thursdays after lunch" side="right">
          Reading Group…
        </Tooltip>
      </States>
      <States of="Drawer">
        {(["left", "right", "bottom"] as const).map((anchor) => (
          <Button key={anchor} variant="outlined" onClick={() => setDrawer(anchor)}>
            From {anchor}
          </Button>
        ))}
        <Drawer
          open={drawer !== undefined}
          anchor={drawer}
          aria-label="Message Info"
          onClose={() => setDrawer(undefined)}
        >
          <p style={{ width: 280, padding: 24 }}>Read by Rosa Marchetti</p>
        </Drawer>
      </States>
    </>
  );
}
