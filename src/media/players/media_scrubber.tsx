import { observer } from "mobx-react-lite";
import { useRef, type KeyboardEvent, type PointerEvent } from "react";
import { joinClasses } from "../../design/core/join_classes";
import { TouchView } from "../../design/kit/touch_view";
import { Colors } from "../../design/theme/colors";
import { useMediaPlayer, type MediaPlayer } from "./media_player";
import styles from "./media_scrubber.module.css";

interface MediaScrubberProps {
  /** Of what has been played, and of the playhead. */
  progressColor?: string;
  height?: number;
  /** Degrees, clockwise, by which the player is turned on the screen. */
  angle?: number;
  className?: string;
}

/** Shows how far a sound or film is, and takes one to any place in it. */
export const MediaScrubber = observer(function MediaScrubber({
  progressColor = Colors.white,
  height = 6,
  angle = 0,
  className,
}: MediaScrubberProps) {
  const player = useMediaPlayer();
  const wasPaused = useRef(true);
  const { time, duration } = player;
  const played = `${duration > 0 ? Math.min(time / duration, 1) * 100 : 0}%`;

  const follow = (event: PointerEvent<HTMLElement>) =>
    player.seek(placeAlongBar(event, angle) * player.duration);

  return (
    <TouchView
      className={joinClasses(styles.area, className)}
      onTouchStart={(event) => {
        wasPaused.current = player.paused;
        player.pause();
        follow(event);
      }}
      onTouchMove={follow}
      onTouchEnd={(event, _, isComplete) => {
        // A gesture that was taken away doesn't tell where it was.
        if (isComplete) follow(event);
        if (!wasPaused.current) player.play();
      }}
    >
      <div className={styles.bar} style={{ height, backgroundColor: Colors.mediumDarkGray }}>
        <div
          className={styles.played}
          style={{ width: duration === Infinity ? "100%" : played, backgroundColor: progressColor }}
        />
      </div>
      {/* Viewers that turn pages with the arrow keys leave those alone that are pressed in here. */}
      <div className="kv-media-scrubber">
        <div
          // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- the browser's own slider can't be turned with the film
          role="slider"
          tabIndex={0}
          aria-label="Position"
          aria-valuemin={0}
          aria-valuemax={Number.isFinite(duration) ? duration : 0}
          aria-valuenow={time}
          aria-valuetext={`${Math.floor(time)} seconds`}
          className={styles.playhead}
          style={{ left: played, backgroundColor: progressColor }}
          onKeyDown={(event) => pressKey(event, player)}
        />
      </div>
    </TouchView>
  );
});

/** From 0 to 1. A bar that is turned or enlarged with its page keeps its middle. */
function placeAlongBar(
  { currentTarget: bar, clientX, clientY }: PointerEvent<HTMLElement>,
  angle: number,
): number {
  const { left, top, width, height } = bar.getBoundingClientRect();
  const radians = (angle * Math.PI) / 180;
  const [across, down] = [Math.cos(radians), Math.sin(radians)];
  const fromMiddle = (clientX - left - width / 2) * across + (clientY - top - height / 2) * down;
  // Of the box around it, each side has grown as much.
  const turnedSize = (bar.offsetWidth + bar.offsetHeight) * (Math.abs(across) + Math.abs(down));
  const length = (bar.offsetWidth * (width + height)) / turnedSize;
  return Math.min(Math.max(fromMiddle / length + 0.5, 0), 1);
}

const KEYS: Record<string, ((player: MediaPlayer) => void) | undefined> = {
  ArrowRight: (player) => player.nudge(1),
  ArrowUp: (player) => player.nudge(1),
  ArrowLeft: (player) => player.nudge(-1),
  ArrowDown: (player) => player.nudge(-1),
  " ": (player) => player.togglePlay(),
};

/** The page itself listens to the same keys, and must not hear them. */
function pressKey(event: KeyboardEvent, player: MediaPlayer): void {
  const act = KEYS[event.key];
  if (!act) return;
  event.preventDefault();
  event.nativeEvent.stopImmediatePropagation();
  act(player);
}
