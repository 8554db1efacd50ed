/*
 * Shows one activity together with its answers. The controller requests both side by side when the
 * screen starts, and the two observers below draw each part as it arrives. Opening the work in
 * another tab sets isElsewhere, which replaces the whole screen with a welcome back whose button
 * reloads the page. Nothing here sets that flag back; the reload does it.
 */
import { observable, observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { ActivityCard, ActivityResponses, openResponse, ResponsesSummary } from "../../activities";
import { getActivityById } from "../../console/data/activities";
import { TryAgain } from "../../console/elements/try_again";
import { openInLaunch } from "../../console/navigation/open_in_launch";
import { defineScreen, ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { getLtiLaunchId } from "../../core/account/lti_launch";
import { isInFrame } from "../../core/environment/is_in_frame";
import type { Activity } from "../../core/records/activity";
import { CircularProgress } from "../../design/core/circular_progress";
import { loadi18nNamespaces } from "../../strings";
import "../../console/learning_platform/error_page";
import { LmsBar } from "../frame/lms_bar";
import { orErrorPage } from "../../console/learning_platform/or_error_page";
import { WelcomeBack } from "../../console/learning_platform/welcome_back";
import styles from "./activity.module.css";

/** An activity as a course shows it: to the student who has to do it, or to the teacher with all answers. */
class LmsActivityController extends ScreenController {
  readonly #promptId = this.route.params.promptId!;
  readonly #classId = this.route.params.classId;
  /**
   * Read once when the controller is made, and not observable: the order of card and answers stays
   * as it was at the start.
   */
  readonly isInstructor = accountStore.isInstructor();
  /**
   * Reads both private ids, so those fields have to be initialised above it.
   */
  readonly responses = new ActivityResponses({ prompt_id: this.#promptId, class_id: this.#classId });
  @observableRef accessor activity: Activity | undefined;
  /** Somebody goes on in another tab. What they do there shows after a reload. */
  @observable accessor isElsewhere = false;

  override start(): void {
    void loadi18nNamespaces();
    void this.responses.refresh();
    void this.#load();
  }

  async #load(): Promise<void> {
    const launchId = getLtiLaunchId() ?? undefined;
    const activity = await orErrorPage(getActivityById(this.#promptId, this.#classId, launchId));
    this.activity = activity;
  }

  goElsewhere = (): void => {
    this.isElsewhere = true;
  };

  openResponses = (): void => {
    // The id has to stay one segment of the path: "a/b" becomes "a%2Fb".
    const path = `/lti/activities/prompt/${encodeURIComponent(this.#promptId)}/responses`;
    // Only a truthy result gives up this screen; otherwise the activity stays in view.
    if (openInLaunch(path, getLtiLaunchId() ?? "")) this.goElsewhere();
  };

  close = (): void => {
    // Browsers may refuse to close a tab that no script has opened. The navigation comes first, so
    // such a tab is left on /is_ok instead of on the activity.
    window.open("/is_ok", "_self");
    window.close();
  };
}

type Props = { controller: LmsActivityController };

export default defineScreen(
  LmsActivityController,
  observer(function LmsActivity({ controller }: Props) {
    const { isInstructor, isElsewhere } = controller;
    if (isElsewhere) {
      return (
        <div className={styles.screen}>
          <WelcomeBack onView={() => window.location.reload()} />
        </div>
      );
    }
    // The keys are needed because both elements go into an array, whose order depends on the role.
    const card = <Card key="card" controller={controller} />;
    const responses = <Responses key="responses" controller={controller} />;
    return (
      <div className={styles.screen}>
        <LmsBar
          {...(isInFrame() ? { onOpenTab: controller.openResponses } : { onClose: controller.close })}
        />
        <div className={styles.column}>{isInstructor ? [card, responses] : [responses, card]}</div>
      </div>
    );
  }),
  { frame: { fillsWindow: true } },
);

const Card = observer(function Card({ controller }: Props) {
  const { activity } = controller;
  // Until then the answers wait for both.
  return activity && <ActivityCard activity={activity} hidesStatus onRespondInTab={controller.goElsewhere} />;
});

const Responses = observer(function Responses({ controller }: Props) {
  const { responses, activity } = controller;
  const { students, isLoading } = responses;
  // An empty list is truthy and doesn't count as missing: with no students the component ends up
  // drawing nothing, while a list that is still undefined after loading offers another try.
  if (activity && !students && !isLoading) return <TryAgain onClick={responses.refresh} />;
  if (!students || !activity)
    return <CircularProgress size={56} aria-label="Loading" className={styles.waiting} />;
  return (
    students.length > 0 && (
      <ResponsesSummary
        activity={activity}
        students={students}
        onOpen={({ id }) => openResponse({ model: responses, studentId: id })}
      />
    )
  );
});
