/*
 * Leads a teacher through connecting a course to a class and keeps the state the setup screen
 * draws. Loading fills info; then begin, choose and connect move the step from intro to connected,
 * and openLibrary goes on to the library. A failed connection sets error, which tryAgain clears.
 */
import { observable, observableRef } from "mobx";
import { errorWords } from "../../console/alerts/or_tell";
import { toLtiError, type LtiError } from "../../console/alerts/lti_error";
import { router } from "../../console/router/console_router";
import { ScreenController } from "../../console/screen";
import { get, post } from "../../core/api/request";
import type { LtiTeacherInfo } from "../../core/records/lms";
import { loadi18nNamespaces } from "../../strings";
import { orErrorPage } from "../../console/learning_platform/or_error_page";

export type SetupStep = "intro" | "selectClass" | "connecting" | "connected";
type TaughtClass = LtiTeacherInfo["teaches"]["objects"][number];

/** A teacher connects a course of their learning platform to one of their classes, once. */
export class TeacherSetupController extends ScreenController {
  readonly #launchId = this.route.params.ltiLaunchId ?? "";
  @observableRef accessor info: LtiTeacherInfo | undefined;
  @observable accessor step: SetupStep = "intro";
  @observableRef accessor chosen: TaughtClass | undefined;
  /** Of a connection that failed: one may choose again. */
  @observableRef accessor error: LtiError | undefined;

  override start(): void {
    void this.#load();
  }

  /**
   * Texts and info are awaited together and info is set last, so no step shows before its texts
   * are there.
   */
  async #load(): Promise<void> {
    const [info] = await Promise.all([
      orErrorPage(get<LtiTeacherInfo>("/api/lti/get_teacher_info", { launch_id: this.#launchId })),
      loadi18nNamespaces(),
    ]);
    this.info = info;
  }

  begin = (): void => this.#goTo("selectClass");

  choose = (classId: string): void => {
    // An id that is not among the taught classes leaves chosen undefined, and connect then does
    // nothing.
    const chosen = this.info?.teaches.objects.find(({ class_id }) => class_id === classId);
    this.chosen = chosen;
  };

  connect = async (): Promise<void> => {
    // The step is checked as well as the choice: a second press finds "connecting" and sends no
    // second request.
    if (!this.chosen || this.step !== "selectClass") return;
    this.#goTo("connecting");
    try {
      const query = { class_id: this.chosen.class_id, launch_id: this.#launchId };
      await post("/api/lti/update_class", null, { query });
      this.#goTo("connected");
    } catch (error) {
      // The step remains "connecting" behind the error. Only tryAgain leads back to the classes,
      // with the earlier choice still set.
      this.error = toLtiError(errorWords(error));
    }
  };

  tryAgain = (): void => {
    this.error = undefined;
    this.#goTo("selectClass");
  };

  openLibrary = (): void => {
    // Encoded so that the id stays one segment of the path: "a/b" becomes "a%2Fb".
    const path = `/lti_app/activities/library/launch_id/${encodeURIComponent(this.#launchId)}`;
    router.location.setPath(path).replace();
  };

  #goTo(step: SetupStep): void {
    this.step = step;
  }
}
