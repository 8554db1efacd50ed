/*
 * Shows the page that belongs to the controller's state: waiting, player, completion or list. The
 * player is a foreign page in a frame, which reports the end of a course with a window message.
 * `CoursePlayer` passes that on to `completeCourse`, the state changes, and the observing screen
 * replaces the player, whose cleanup then removes the listener and the page classes.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { isMobileScreenSize } from "../../console/device/screen_size";
import { defineScreen } from "../../console/screen";
import { deviceInfo } from "../../core/environment/device_info";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { List, ListItem, ListItemText } from "../../design/core/list";
import { Right } from "../../design/icons/right";
import { FormPage, formPageStyles, FormPageWaiting } from "../shared/form_page";
import { linkedPageFrame } from "../shared/linked_page";
import { KivoraCoursesController } from "./courses_controller";
import styles from "./courses_screen.module.css";

interface Props {
  controller: KivoraCoursesController;
}

export default defineScreen(
  KivoraCoursesController,
  observer(function CoursesScreen({ controller }) {
    switch (controller.state) {
      case "loading":
        return <FormPageWaiting />;
      case "playCourse":
        return <CoursePlayer controller={controller} />;
      case "courseCompleted":
        return (
          <FormPage title="You have completed this course!">
            <Button variant="contained" size="large" onClick={controller.exit}>
              Back to Kivora
            </Button>
            <Link className={formPageStyles.link} onClick={controller.showCourses}>
              All courses
            </Link>
          </FormPage>
        );
      // Stands for "courselistings", and would also catch a state that is added later without a
      // case of its own.
      default:
        return <Courses controller={controller} />;
    }
  }),
  { frame: linkedPageFrame("Kivora Ambassador Training") },
);

const Courses = observer(function Courses({ controller }: Props) {
  // A course id on this page means that the course was asked for but got no player, or that
  // loading failed, hence the alert. `info` is still null after a failed first load, which leaves
  // the list empty.
  const { courseId, info } = controller;
  return (
    <FormPage title="Your courses">
      <PhoneNotice />
      {courseId && <p role="alert">This course can't be played right now. Please try again later.</p>}
      <List>
        {info?.courses.map(({ course_id, title }) => (
          <ListItem key={course_id} onClick={() => controller.openCourse(course_id)}>
            <ListItemText primary={title} />
            <Right size={20} />
          </ListItem>
        ))}
      </List>
      <Button onClick={controller.exit}>Back to Kivora</Button>
    </FormPage>
  );
});

/** The courses are made for larger screens. */
function PhoneNotice() {
  // The screen is measured for the first render only. Once closed, the notice stays away until the
  // list is mounted again, even if the window shrinks.
  const [isShown, setIsShown] = useState(isMobileScreenSize() || deviceInfo.isiOSBrowser);
  if (!isShown) return null;
  return (
    <Alert severity="info" onClose={() => setIsShown(false)}>
      The courses work best on a computer.
    </Alert>
  );
}

/**
 * A plain global class name, not one from the CSS module, because it goes on elements outside this
 * component. Stylesheets that use it must spell it the same way.
 */
const PLAYING = "kvAmbassadorCourses";

/** Foreign code runs in a frame that reaches nothing of ours; all it can do is say that the course is done. */
function CoursePlayer({ controller }: Props) {
  const frame = useRef<HTMLIFrameElement>(null);
  useEffect(() => {
    // Either element may be missing, and is then skipped. The ones found are kept, so the cleanup
    // takes the class off the same elements that received it.
    const parts = ["qv-page", "kv-app-page-content"].map((id) => document.getElementById(id));
    for (const part of parts) part?.classList.add(PLAYING);
    const listen = ({ data, source }: MessageEvent) => {
      // Any window can post this string, so the sender must be this very frame. The origin
      // couldn't tell: a sandbox without `allow-same-origin` gives the frame an opaque one,
      // reported as "null".
      if (data === "courseCompleted" && source === frame.current?.contentWindow) controller.completeCourse();
    };
    window.addEventListener("message", listen);
    // Without this cleanup the rest of the console would keep the player's layout, and the
    // listener would live on after the frame has gone.
    return () => {
      for (const part of parts) part?.classList.remove(PLAYING);
      window.removeEventListener("message", listen);
    };
  }, [controller]);
  return (
    <iframe
      ref={frame}
      id="kv-versal_player_container"
      title="Kivora Ambassador Training"
      className={styles.player}
      src={controller.playerUrl}
      sandbox="allow-scripts allow-forms allow-popups"
    />
  );
}
