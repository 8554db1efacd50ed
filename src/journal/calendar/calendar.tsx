/*
 * Shows a calendar of posts: a progress ring or a retry button until there are counts, a hint when
 * no day has posts, and otherwise the grid with the open day's posts beneath it. A
 * CalendarController holds the state and does the loading; the components read it and hand clicks
 * back to it.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { Show } from "../../console/elements/show";
import { TryAgain } from "../../console/elements/try_again";
import { classService } from "../../console/navigation/class_service";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { drawing } from "../../design/pictures/picture_address";
import { t } from "../../strings";
import { posts, type Post } from "../records/posts";
import styles from "./calendar.module.css";
import { CalendarController, type CalendarPlace } from "./calendar_controller";
import { CalendarGrid, EmptyDay } from "./calendar_grid";
import { CalendarPost } from "./calendar_post";

const isThere = (item: Post) => posts.isThere({ type: "item", item });

/** The work of a class or a student, day by day. The address says which days, and whose. */
export const Calendar = observer(function Calendar(place: CalendarPlace) {
  // The controller reads the route's parameters once, when it is made. The key changes with them,
  // so another day or class gets a fresh controller, and unmounting the old one aborts its count
  // request.
  return <OneCalendar key={JSON.stringify(router.current?.params)} {...place} />;
});

const OneCalendar = observer(function OneCalendar(place: CalendarPlace) {
  const [controller] = useState(() => new CalendarController(place));
  useEffect(() => controller.start(), [controller]);
  const { counts, isLoading, isEmptyCalendar, openDay, items, openItemModal } = controller;
  // Counts that failed to load stay null with isLoading false, which leads to the retry. A later
  // reload keeps the old counts, so the grid stays up meanwhile.
  if (!counts) {
    if (isLoading) return <CircularProgress className={styles.waiting} />;
    return <TryAgain onClick={controller.loadCounts} />;
  }
  if (isEmptyCalendar) {
    const canAdd = place.calendarType === "class" && accountStore.isInstructor();
    return (
      <div className={styles.empty}>
        <img src={drawing("journal")} alt="" />
        <p>{t("calendar:emptyState")}</p>
        {canAdd && (
          <Button
            variant="contained"
            color="secondary"
            size="large"
            onClick={() => classService.openAddItemPage()}
          >
            + Add Something!
          </Button>
        )}
      </div>
    );
  }
  // The same test decides emptiness and filters the list, so a day whose posts all fail it shows
  // EmptyDay.
  return (
    <CalendarGrid model={controller}>
      {openDay && (
        <Show loaded={items} isEmpty={(all) => !all.some(isThere)} empty={<EmptyDay />}>
          {(all) => (
            <ul className={styles.posts}>
              {all.filter(isThere).map((item) => (
                <li key={item.item_id}>
                  <CalendarPost item={item} onClick={() => openItemModal(item)} />
                </li>
              ))}
            </ul>
          )}
        </Show>
      )}
    </CalendarGrid>
  );
});
