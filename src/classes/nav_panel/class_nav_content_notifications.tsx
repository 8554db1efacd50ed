/*
 * Shows a single list entry that is selected from the start and has no press handler, so it works
 * as a label and not as a choice. The footer below it gets its buttons according to whether the
 * account is an instructor.
 */
import { observer } from "mobx-react-lite";
import { NavPanelFooter } from "../../console/navigation/nav_panel_footer";
import { accountStore } from "../../core/account/account_store";
import { List, ListItem, ListItemText } from "../../design/core/list";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { getDefaultFooterButtons } from "./footer_buttons";

/** What stands in the class's panel beside its notifications: there is only one list of them. */
export const ClassNavContentNotifications = observer(function ClassNavContentNotifications() {
  // The picture's alt text is empty because the words beside it already name the entry.
  return (
    <>
      <List style={{ flex: 1 }}>
        <ListItem selected>
          <img src={IMAGE_PATHS.notifications_circle} alt="" width={40} height={40} />
          <ListItemText primary="Recent Notifications" />
        </ListItem>
      </List>
      <ScreenreaderHeader text="Add People to Class" />
      <NavPanelFooter footerButtons={getDefaultFooterButtons(accountStore.isInstructor())} />
    </>
  );
});
