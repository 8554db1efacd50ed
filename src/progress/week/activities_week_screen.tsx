/*
 * Shows a week of a class as seven day buttons, with controls to step a week back or forward or
 * return to today. The controller keeps one selected day, and the week is worked out from it
 * during rendering, so the two cannot drift apart. Clicks change that day through the controller,
 * and the observing view redraws. Until the class has a name, the screen waits for its record
 * instead.
 */
import { observableRef, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { classFrame, ClassNavPanel } from "../../classes";
import { classDataManager } from "../../console/data/class_data_manager";
import { WaitForRecord } from "../../console/elements/wait_for_record";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { dayjs } from "../../strings";
import { toDay, weekOf } from "../data/date_range";
import { formatDateRangeLabel } from "../data/date_range_label";
import styles from "./activities_week_screen.module.css";

/** The week of a class, day by day. */
class ActivitiesWeekController extends ScreenController {
  /**
   * Taken from the route once, when the controller is created, whereas hasView reads the route
   * each time.
   */
  readonly classId = this.route.params.classId ?? "";
  /**
   * The selected day, from which the shown week follows. It starts with the same value that the
   * Today button selects.
   */
  @observableRef accessor day = toDay(undefined);

  /**
   * Looked up on each access and not stored, so the screen can pick up a record that is brought
   * later.
   */
  get classInfo() {
    return classDataManager.get(this.classId);
  }

  /** The list and the calendar show the same; any other address shows nothing. */
  get hasView(): boolean {
    // The view has to be the whole first segment: "list" and "list/3" match, "listing" does not.
    // Without a subpath the calendar is assumed, which matches.
    return /^(list|calendar)(\/|$)/.test(this.route.params.subpath ?? "calendar");
  }

  /**
   * An arrow function in a field, so Week can destructure it and call it without losing this. The
   * change runs in a MobX action, and void keeps the assigned value from being returned.
   */
  readonly select = (day: string): void => runInAction(() => void (this.day = day));
  /**
   * Counts from the selected day, so steps of 7 keep the weekday: from Monday, March 30 the next
   * week leads to Monday, April 6.
   */
  readonly move = (days: number): void => this.select(toDay(dayjs(this.day).add(days, "day")));
}

type Props = { controller: ActivitiesWeekController };

export default defineScreen(
  ActivitiesWeekController,
  observer(function ActivitiesWeekScreen({ controller }) {
    // A missing name is the sign that the record has not arrived, so WaitForRecord gets the call
    // that brings it.
    if (!controller.classInfo.name)
      return <WaitForRecord bring={() => classDataManager.bring(controller.classId)} />;
    return (
      <>
        <ClassNavPanel selectedFeedType="prompts">
          <p className={styles.side}>Sidebar Content</p>
        </ClassNavPanel>
        <section id="main-content" tabIndex={-1} aria-label="Activities" className={styles.column}>
          {controller.hasView && <Week controller={controller} />}
        </section>
      </>
    );
  }),
  {
    // The content selector has to match the id of the section above, so the two must change
    // together.
    frame: ({ classInfo }) =>
      classFrame(classInfo, "prompts", { hasPlus: accountStore.isInstructor(), content: "#main-content" }),
  },
);

const Week = withScreenTracking("activitiesTab")(
  observer(function Week({ controller }: Props) {
    const { day, select, move } = controller;
    // The label takes the whole range, while the seven buttons count up from its start. Picking a
    // day goes through the same select as the arrows, so the week is worked out anew each time.
    const week = weekOf(day);
    return (
      <>
        <div className={styles.controls}>
          <Button
            variant="outlined"
            instrument="goToToday"
            testId=":go-to-today"
            onClick={() => select(toDay(undefined))}
          >
            Today
          </Button>
          <IconButton
            aria-label="previous-week-button"
            instrument="goToPrevWeek"
            testId=":go-to-previous-week"
            onClick={() => move(-7)}
          >
            <Left />
          </IconButton>
          <IconButton
            aria-label="next-week-button"
            instrument="goToNextWeek"
            testId=":go-to-next-week"
            onClick={() => move(7)}
          >
            <Right />
          </IconButton>
          <strong className={styles.range}>{formatDateRangeLabel(week)}</strong>
        </div>
        <div className={styles.days}>
          {Array.from({ length: 7 }, (_, index) => toDay(dayjs(week.start).add(index, "day"))).map((one) => {
            // Phones show the number alone, which stands before or after the month.
            const [before, number, after] = dayjs(one).format("ddd, MMM D").split(/(\d+)/);
            // The group in the pattern makes split keep the number: "Mon, Mar 9" becomes "Mon, Mar
            // ", "9" and an empty rest. Without the parentheses the number would be lost and the
            // month would have no span of its own to hide.
            return (
              <ButtonBase
                key={one}
                aria-pressed={one === day}
                className={styles.day}
                onClick={() => select(one)}
              >
                <span className={styles.date}>
                  <span className={styles.detail}>{before}</span>
                  {number}
                  <span className={styles.detail}>{after}</span>
                </span>
                <span className={styles.detail}>0 Activities</span>
              </ButtonBase>
            );
          })}
        </div>
      </>
    );
  }),
);
