/*
 * Draws the three-dots button and the menu of sync actions for a school's row or for the district.
 * The actions come from offeredActions, with the RosterSync itself serving as the situation. A
 * click on the button stores it as the menu's anchor; choosing an action closes the menu and then
 * runs the action's operation.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { SyncedDistrict, SyncedSchool } from "../../core/records/roster_sync";
import { IconButton } from "../../design/core/icon_button";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { More } from "../../design/icons/more";
import { t } from "../../strings";
import type { RosterSync } from "./roster_sync";
import { isActionDisabled, offeredActions, SYNC_ACTIONS, type SyncAction } from "./sync_actions";

const MENU_ID = "school-actions-dropdown";

interface SyncActionsMenuProps {
  sync: RosterSync;
  /** The district's menu stands in the header of the table. */
  entity: SyncedSchool | SyncedDistrict;
}

export const SyncActionsMenu = observer(function SyncActionsMenu({ sync, entity }: SyncActionsMenuProps) {
  // The clicked button is both the anchor and the open state, so the two can't disagree: null
  // means closed.
  const [button, setButton] = useState<Element | null>(null);
  const isOpen = button !== null;
  const actions = offeredActions(entity, sync);
  const label = `${t("moreOptionsMenu:moreOptions")}: ${entity.name}`;
  const choose = (action: SyncAction) => {
    setButton(null);
    // place picks the kind of run. The "org_id" check proves to the compiler that the entity is a
    // school, which a school's action needs as its second argument.
    if (action.place === "header") void action.run(sync);
    else if ("org_id" in entity) void action.run(sync, entity);
  };
  // The button is disabled when nothing is offered, and for schools also while sync is busy; the
  // district's stays usable then. Test ids use the index in SYNC_ACTIONS, not in the filtered
  // list, so "Run nightly sync" ends in 2 for whoever sees it.
  return (
    <>
      <IconButton
        testId=":school-actions-three-dots-btn"
        aria-label={label}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-controls={isOpen ? MENU_ID : undefined}
        disabled={!actions.length || ("org_id" in entity && sync.isBusy)}
        onClick={(event) => setButton(event.currentTarget)}
      >
        <More size={28} />
      </IconButton>
      <Menu
        id={MENU_ID}
        aria-label={label}
        disableBottomDrawer
        open={isOpen}
        anchorEl={button}
        onClose={() => setButton(null)}
      >
        {actions.map((action) => (
          <MenuItem
            key={action.title}
            testId={`:school-actions-dropdown-item-${SYNC_ACTIONS.indexOf(action)}`}
            disabled={isActionDisabled(entity)}
            onClick={() => choose(action)}
          >
            <strong>{action.title}</strong>
          </MenuItem>
        ))}
      </Menu>
    </>
  );
});
