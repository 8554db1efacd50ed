/*
 * Draws the page that a link in an e-mail opens for visitors: a placeholder until the controller
 * has the post, then the post itself. Below it, a parent who isn't in a phone's browser is invited
 * to sign in. The controller sets item for visitors alone, so somebody signed in sees the
 * placeholder until moved on.
 */
import { observer } from "mobx-react-lite";
import { defineScreen } from "../../console/screen";
import { deviceInfo } from "../../core/environment/device_info";
import { ButtonBase } from "../../design/core/button_base";
import { FeedItem } from "../card/feed_item";
import { emailNotificationService } from "../../console/navigation/email_notification_service";
import { MissingPost } from "../post/missing_post";
import { getItemModalTitle } from "../records/item_helpers";
import { ItemNotificationController } from "./item_notification_controller";
import styles from "./item_notification_screen.module.css";

export default defineScreen(
  ItemNotificationController,
  observer(function ItemNotificationScreen({ controller }) {
    const { item, feedType, isFamily, loginClicked } = controller;
    if (!item) return <MissingPost />;
    const isPhone = deviceInfo.isiOSBrowser || deviceInfo.isAndroidBrowser;
    return (
      <div className={styles.column}>
        <FeedItem item={item} feedType={feedType} notClickable />
        {isFamily && !isPhone && (
          <p className={styles.invitation}>
            <ButtonBase className={styles.link} onClick={loginClicked}>
              Sign In
            </ButtonBase>{" "}
            to see all of {emailNotificationService.itemAuthor}’s work.
          </p>
        )}
      </div>
    );
  }),
  {
    // Until the post has come there is no item type to make a title from, so spokenTitle stays
    // undefined.
    frame: ({ isFromWithin, item }) => ({
      hidesAccount: isFromWithin,
      spokenTitle: item ? getItemModalTitle(item.primary_item_type) : undefined,
    }),
  },
);
