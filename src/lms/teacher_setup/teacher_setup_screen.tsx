/*
 * Draws the teacher's setup as one page whose middle changes with the controller's step.
 * TeacherSetup keeps the header in place, shows progress until info has loaded and then picks the
 * step's component from STEPS. The steps keep no state of their own: their buttons call the
 * controller, whose new step or error brings the next drawing. Page gives them a common layout.
 */
import { observer } from "mobx-react-lite";
import type { ComponentType, ReactNode } from "react";
import { openLaunchTab } from "../../console/navigation/open_in_launch";
import { defineScreen } from "../../console/screen";
import { getLtiLaunchId } from "../../core/account/lti_launch";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { Radio, RadioGroup } from "../../design/core/radio";
import { GreenCheckCircleFilled } from "../../design/icons/green_check_circle_filled";
import { Help } from "../../design/icons/help";
import { OpenTab } from "../../design/icons/open_tab";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import { LtiErrorPage } from "../../console/learning_platform/error_page";
import { lmsHelpLink } from "../../console/learning_platform/help_link";
import styles from "./teacher_setup.module.css";
import { TeacherSetupController, type SetupStep } from "./teacher_setup_controller";

type Props = { controller: TeacherSetupController };

/**
 * Tracking is not wrapped around the whole screen, as it is in the library, but around each step
 * in STEPS, so that every step counts as a view of its own.
 */
export default defineScreen(
  TeacherSetupController,
  observer(function TeacherSetup({ controller }: Props) {
    const { info, step, error } = controller;
    // Takes the place of the whole page, header included. It has to come before the step, which is
    // still "connecting" after a failure and would show progress without end. Retrying clears the
    // error and returns to the classes.
    if (error) return <LtiErrorPage error={error} onRetry={controller.tryAgain} />;
    // The capital letter matters: JSX takes a lowercase name for an HTML tag. STEPS is declared
    // further down, which works because it is read only when the screen draws, after the module
    // has run.
    const Step = STEPS[step];
    return (
      <div className={styles.page}>
        <header className={styles.bar}>
          <img src={IMAGE_PATHS.kivora_linear} alt={t("common:kivoraLogoAriaLabel")} height={36} />
          <Button
            startIcon={<Help size={20} />}
            testId=":lms-teacher-setup-helplink-btn"
            instrument="lmsTeacherSetupHelpLinkClicked"
            href={lmsHelpLink("teacher")}
            target="_blank"
          >
            {t("ltiIntegration:activityLibrary.helpLinkLabel")}
          </Button>
        </header>
        {info ? (
          <Step controller={controller} />
        ) : (
          <CircularProgress aria-label="Loading" className={styles.waiting} />
        )}
      </div>
    );
  }),
  { frame: { fillsWindow: true } },
);

const Intro = observer(function Intro({ controller }: Props) {
  // The "!" holds because TeacherSetup draws a step only once info is there; a step drawn
  // elsewhere would need its own check. Here and in the other steps lms_name is the last part of
  // the text's key, so each platform's name needs its own entry under subheader, onlyDoThisOnce
  // and the like.
  const { display_name, lms_info } = controller.info!;
  return (
    <Page
      title={t("ltiIntegration:teacherSetup.welcome", { displayName: display_name })}
      button={
        <Button
          {...FOREMOST}
          testId=":lms-teacher-setup-get-started-btn"
          instrument="lmsTeacherSetupGetStartedClicked"
          onClick={controller.begin}
        >
          {t("ltiIntegration:teacherSetup.getStartedCta")}
        </Button>
      }
    >
      <p>
        {t(`ltiIntegration:teacherSetup.subheader.${lms_info.lms_name}`, {
          lmsClassName: lms_info.lms_course_name,
        })}
      </p>
      <p>{t(`ltiIntegration:teacherSetup.onlyDoThisOnce.${lms_info.lms_name}`)}</p>
    </Page>
  );
});

/**
 * Picking a class calls choose, which sets chosen, and that enables the button for connect. The
 * icon beside each class opens that class through openLaunchTab, for a look before choosing, and
 * leaves the choice alone.
 */
const SelectClass = observer(function SelectClass({ controller }: Props) {
  const { lms_info, teaches } = controller.info!;
  // Outlives a failed connection, so on a retry the earlier class is still picked and the button
  // enabled. Before any choice the group gets "" instead of undefined, which keeps its value in
  // the controller's hands from the start.
  const { chosen } = controller;
  return (
    <Page
      title={t(`ltiIntegration:teacherSetup.classSelectionHeader.${lms_info.lms_name}`, {
        className: lms_info.lms_course_name,
      })}
      button={
        <Button
          {...FOREMOST}
          disabled={!chosen}
          testId=":lms-teacher-setup-select-rozoruviv-btn"
          instrument="lmsTeacherSetupSelectClassButtonClicked"
          onClick={() => void controller.connect()}
        >
          {t(`ltiIntegration:teacherSetup.classSelectionCta.${lms_info.lms_name}`)}
        </Button>
      }
    >
      <p>{t(`ltiIntegration:teacherSetup.classSelectionSubheader.${lms_info.lms_name}`)}</p>
      <RadioGroup
        aria-label={t("ltiIntegration:teacherSetup.selectionLabel")}
        value={chosen?.class_id ?? ""}
        onChange={controller.choose}
        className={styles.classes}
      >
        {teaches.objects.map(({ class_id, name }) => (
          <div key={class_id} className={styles.class}>
            <Radio value={class_id} label={<span dir="auto">{name}</span>} className={styles.name} />
            <IconButton
              aria-label={t("ltiIntegration:teacherSetup.viewClassLabel")}
              instrument="lmsTeacherSetupGoToClassLinkClicked"
              onClick={() => openLaunchTab(`/class/${encodeURIComponent(class_id)}`, getLtiLaunchId() ?? "")}
            >
              <OpenTab size={20} />
            </IconButton>
          </div>
        ))}
      </RadioGroup>
    </Page>
  );
});

/**
 * Has no button, as the teacher can only wait: connect moves on to the next step or sets the
 * error. It reads nothing from the controller and so needs no observer. The circle is hidden from
 * screen readers, since the title already says what is going on.
 */
function Connecting() {
  return (
    <Page title={t("ltiIntegration:teacherSetup.connectingClassHeader")}>
      <CircularProgress size={80} aria-hidden />
    </Page>
  );
}

const Connected = observer(function Connected({ controller }: Props) {
  // The course's name comes from info and the class's from chosen, which connect required and
  // nothing has changed since. The ?? "" there is for the type.
  const { lms_name, lms_course_name } = controller.info!.lms_info;
  return (
    <Page
      picture={<GreenCheckCircleFilled size={77} />}
      title={t("ltiIntegration:teacherSetup.successfulConnectionHeader")}
      button={
        <Button
          {...FOREMOST}
          testId=":lms-teacher-setup-success-cta"
          instrument="lmsTeacherSetupViewActivitiesClicked"
          onClick={controller.openLibrary}
        >
          {t("ltiIntegration:teacherSetup.successfulConnectionCta")}
        </Button>
      }
    >
      <p>
        {t(`ltiIntegration:teacherSetup.successfulConnectionBlurb1.${lms_name}`, {
          lmsClassName: lms_course_name,
          kivoraClassName: controller.chosen?.name ?? "",
        })}
      </p>
      <p>{t(`ltiIntegration:teacherSetup.successfulConnectionBlurb2.${lms_name}`)}</p>
      <Button
        color="primary"
        testId=":lms-teacher-setup-success-helplink"
        instrument="lmsTeacherSetupHelpLinkClicked"
        href={lmsHelpLink("teacher")}
        target="_blank"
      >
        {t(`ltiIntegration:teacherSetup.successfulConnectionHelpLink.${lms_name}`)}
        {"\u00a0→"}
      </Button>
    </Page>
  );
});

/**
 * Called once per step while the module loads, not while drawing. A component wrapped anew at each
 * drawing would be a new type to React, which would unmount the step and mount it again.
 */
const tracked = (screen: string, Step: ComponentType<Props>) => withScreenTracking(screen)(Step);

/**
 * The Record type makes the compiler ask for a component whenever SetupStep gains a value. This
 * must stand below Intro, SelectClass and Connected: they are constants read right here, and
 * reading one before its declaration throws. Connecting is a function declaration and could stand
 * anywhere.
 */
const STEPS: Record<SetupStep, ComponentType<Props>> = {
  intro: tracked("lmsTeacherSetupIntroStep", Intro),
  selectClass: tracked("lmsTeacherSetupSelectClassStep", SelectClass),
  connecting: tracked("lmsTeacherSetupConnectingClassStep", Connecting),
  connected: tracked("lmsTeacherSetupSuccessfulConnectionStep", Connected),
};

/**
 * Shared look of each step's main button. "as const" keeps the values as the literals "contained"
 * and "large"; as plain strings they might not fit the Button's props when spread.
 */
const FOREMOST = { variant: "contained", size: "large" } as const;

interface PageProps {
  title: string;
  /**
   * Stands above the title; only Connected passes one.
   */
  picture?: ReactNode;
  /** Stays at the foot of the page. */
  button?: ReactNode;
  children: ReactNode;
}

/**
 * Returns a fragment, so content and foot become direct children of the page's div, beside the
 * header. Without a button there is no footer element at all, as in Connecting.
 */
function Page({ title, picture, button, children }: PageProps) {
  return (
    <>
      <div className={styles.content}>
        {picture}
        <h1>{title}</h1>
        {children}
      </div>
      {button && <footer className={styles.foot}>{button}</footer>}
    </>
  );
}
