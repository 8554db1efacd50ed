import { useId, useState, type ReactNode } from "react";
import { useText } from "../../strings";
import { IconButton } from "../core/icon_button";
import { Menu, type PopoverOrigin } from "../core/menu";
import { MenuDivider, MenuItem } from "../core/menu_item";
import { pressBoundary } from "../overlays/press_boundary";
import { IconByName, type IconName } from "../text/icon_by_name";
import styles from "./more_options_menu.module.css";
import { POPOVER_ORIGIN_BOTTOM_RIGHT, POPOVER_ORIGIN_TOP_RIGHT } from "./popover_alignment";

export interface MoreOptionsMenuAction {
  title: string;
  /** Without it the entry is a line between groups. */
  onClick?: () => void;
  iconName?: IconName;
  /** For entries of a single menu. */
  icon?: ReactNode;
  isDangerAction?: boolean;
  testId?: string;
  instrument?: string;
}

interface MoreOptionsMenuProps {
  actions: readonly MoreOptionsMenuAction[];
  iconName?: IconName;
  ariaLabel?: string;
  /** Of the button. */
  instrument?: string;
  /** The point of the button to which the menu comes, and the point of the menu that comes there. */
  anchorOrigin?: PopoverOrigin;
  transformOrigin?: PopoverOrigin;
}

/** The three dots in the corner of a card. No press on them or in their menu reaches the card. */
export function MoreOptionsMenu({
  actions,
  iconName = "MoreHoriz",
  ariaLabel,
  instrument,
  anchorOrigin = POPOVER_ORIGIN_BOTTOM_RIGHT,
  transformOrigin = POPOVER_ORIGIN_TOP_RIGHT,
}: MoreOptionsMenuProps) {
  const t = useText();
  const id = useId();
  const [button, setButton] = useState<Element | null>(null);
  const isOpen = button !== null;
  const close = () => setButton(null);
  const label = ariaLabel || t("moreOptionsMenu:moreOptions");
  return (
    <span className={styles.corner} {...pressBoundary}>
      <IconButton
        size="small"
        color="inherit"
        testId=":openMoreOptionsMenu"
        aria-label={label}
        instrument={instrument}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        onClick={(event) => setButton(event.currentTarget)}
      >
        <IconByName name={iconName} />
      </IconButton>
      <Menu
        id={id}
        aria-label={label}
        open={isOpen}
        onClose={close}
        anchorEl={button}
        anchorOrigin={anchorOrigin}
        transformOrigin={transformOrigin}
      >
        {actions.map(({ title, onClick, iconName: name, icon, isDangerAction, testId, instrument }) =>
          onClick ? (
            <MenuItem
              key={title}
              color={isDangerAction ? "error" : undefined}
              testId={testId}
              instrument={instrument}
              onClick={() => {
                close();
                onClick();
              }}
            >
              {name ? <IconByName name={name} size={20} /> : icon}
              {title}
            </MenuItem>
          ) : (
            <MenuDivider key={title} />
          ),
        )}
      </Menu>
    </span>
  );
}
