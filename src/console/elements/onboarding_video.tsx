/*
 * Shows a film behind a large play button of its own, and hands over to the browser's controls
 * once that has been pressed. The press sets `hasBegun`, which removes the button, turns the
 * controls on and lets Tab reach the film. The callbacks are tied to the events of the video
 * element, not to the button, so they also tell of what is done with the browser's controls.
 */
import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { Play } from "../../design/icons/play";
import { accountSession } from "../account/account_session";
import { CircleButton } from "./circle_button";
import styles from "./onboarding_video.module.css";

/** For schools whose service names no film of its own. */
const OURS = {
  video_src: "/teacher_onboarding/teacher_onboarding_video_v1.mp4",
  poster_src: "/teacher_onboarding/teacher_onboarding_video_thumb_v1.jpg",
};

interface OnboardingVideoProps {
  /**
   * Called at each start, so also when somebody goes on after a pause.
   */
  onPlay?: () => void;
  /**
   * Browsers also send a pause when the film reaches its end, so this comes just before
   * `onFinish`.
   */
  onPause?: () => void;
  onFinish?: () => void;
}

/** Shows new teachers what Kivora is for. */
export const OnboardingVideo = observer(function OnboardingVideo({
  onPlay,
  onPause,
  onFinish,
}: OnboardingVideoProps) {
  const video = useRef<HTMLVideoElement>(null);
  // Never goes back to false: after a pause or at the end the browser's controls stay, and the
  // large button doesn't return.
  const [hasBegun, setBegun] = useState(false);
  // Film and poster are taken from the same source as a pair. If the session's info is there but
  // lacks one of them, OURS doesn't fill the gap.
  const { video_src, poster_src } = accountSession.teacherOnboardingInfo ?? OURS;
  const begin = () => {
    setBegun(true);
    // The button that has the focus is about to vanish, and the focus would be lost with it. The
    // film can take it even now, as a `tabIndex` of -1 only keeps Tab away.
    video.current!.focus();
    // Called within the click itself, since browsers may refuse to play with sound without a press
    // by the user.
    void video.current!.play();
  };
  // With `preload="none"` the browser is asked to fetch no film before it is played, so until then
  // the poster is what one sees.
  return (
    <div className={styles.frame}>
      {/* eslint-disable-next-line jsx-a11y/media-has-caption -- nobody speaks in it */}
      <video
        ref={video}
        controls={hasBegun}
        tabIndex={hasBegun ? 0 : -1}
        playsInline
        preload="none"
        src={video_src}
        poster={poster_src}
        onPlay={onPlay}
        onPause={onPause}
        onEnded={onFinish}
      />
      {!hasBegun && (
        <CircleButton
          color="primary"
          size="x-large"
          aria-label="Play the film about Kivora"
          className={styles.play}
          onClick={begin}
        >
          <Play size={44} />
        </CircleButton>
      )}
    </div>
  );
});
