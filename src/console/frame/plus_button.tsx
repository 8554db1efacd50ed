/*
 * Draws a round button whose press depends on the role: teachers open a menu, others go straight
 * to the page for adding an item. The menu's entries share `choose`, which closes the menu, tracks
 * the choice and then goes on. Opening and choosing are tracked as page views, the direct way as
 * an event. The announcement flag adds both a menu entry and its mention in the teacher's label.
 */
import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { goToMessagingFromWebapp } from "../../core/routing/navigation";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { Activities } from "../../design/icons/activities";
import { Add } from "../../design/icons/add";
import { Drawing } from "../../design/icons/drawing";
import { Messages } from "../../design/icons/messages";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { isMobileScreenSize } from "../device/screen_size";
import { CircleButton } from "../elements/circle_button";
import { classService } from "../navigation/class_service";
import { router } from "../router/console_router";
import { trackingService } from "../tracking/tracking_service";
import styles from "./plus_button.module.css";

const CHOICES = "/plusMenuV2/chooseOption/";

/**
 * Opening the menu passes an empty path and tracks the prefix alone; a choice adds its ending, as
 * in `/plusMenuV2/chooseOption/postJournal/`.
 */
const trackPageView = (path: string) => trackingService.trackCustomPageView(CHOICES + path);

/** Begins something new. Students make posts; teachers choose between posts, activities and announcements. */
export default observer(function PlusButton() {
  const [isOpen, setOpen] = useState(false);
  // The menu is anchored here. It is null in the first render, when the menu is still closed, and
  // set before a click can open it.
  const button = useRef<HTMLButtonElement>(null);
  const isTeacher = accountStore.currentRole === "teacher";
  const canAnnounce = flagStore.isOn("messaging-gc-show-send-announcement");
  const size = isMobileScreenSize() ? "medium" : "x-large";
  // The size is part of the id, so the same entry is `kv-plus-button__post-medium` on a
  // phone-sized screen and `kv-plus-button__post-x-large` on others.
  const entry = (name: string) => {
    const id = `kv-plus-button__${name}-${size}`;
    return { id, testId: id };
  };
  const { trackEvent } = useEventTracking();
  const eventProperties = { class_id: router.current?.params.classId };
  const announcement = canAnnounce ? ", Assign Activity, or Create Announcement" : " or Assign Activity";
  // Teachers hear "Add Post or Assign Activity" or, with the flag, "Add Post, Assign Activity, or
  // Create Announcement". For others it stays "Add Post", whatever the flag says.
  const label = `Add Post${isTeacher ? announcement : ""}`;
  // Gives back a handler instead of acting, since it is called while the menu is drawn. Calling
  // `go` directly there would leave the page during a render.
  const choose = (path: string, go: () => void) => () => {
    setOpen(false);
    trackPageView(path);
    go();
  };
  const open = () => {
    // Only this branch sets `isOpen` to true, so the menu below is rendered for everybody but
    // opens just for teachers.
    if (isTeacher) {
      trackPageView("");
      setOpen(true);
    } else {
      // The first menu entry has this name as its `instrument` and leads to the same page.
      trackEvent("AddButtonPostStudentWork", eventProperties);
      classService.openAddItemPage();
    }
  };
  // React leaves out attributes that are undefined, so without a menu to open the button announces
  // none.
  return (
    <>
      <CircleButton
        ref={button}
        id={`kv-plus-button-${size}`}
        color="action"
        className={styles.plus}
        aria-label={label}
        aria-haspopup={isTeacher ? "menu" : undefined}
        aria-expanded={isTeacher ? isOpen : undefined}
        testId=":plus-button"
        instrument="AddButton"
        eventProperties={eventProperties}
        onClick={open}
      >
        <Add size="55%" />
      </CircleButton>
      {/* Screen readers jump from heading to heading, and find it among them. */}
      <ScreenreaderHeader text={label} />
      <Menu
        id="kv-plus-button__menu-list"
        open={isOpen}
        anchorEl={button.current}
        anchorOrigin={{ vertical: "bottom", horizontal: "right" }}
        transformOrigin={{ vertical: "top", horizontal: "right" }}
        onClose={() => setOpen(false)}
      >
        <MenuItem
          {...entry("post")}
          instrument="AddButtonPostStudentWork"
          eventProperties={eventProperties}
          onClick={choose("postJournal/", () => classService.openAddItemPage())}
        >
          <Drawing />
          Post Student Work
        </MenuItem>
        <MenuItem
          {...entry("create_activity")}
          instrument="AdButtonAssignActivity"
          eventProperties={eventProperties}
          onClick={choose("createNewActivity/", () => classService.openMyActivityLibraryPage())}
        >
          <Activities />
          Assign Activity
        </MenuItem>
        {canAnnounce && (
          <MenuItem
            {...entry("send_announcement")}
            onClick={choose("sendMessagesAnnouncement", () =>
              goToMessagingFromWebapp({ path: "conv.draftAnnouncement" }),
            )}
          >
            <Messages />
            Send Announcement
          </MenuItem>
        )}
      </Menu>
    </>
  );
});
