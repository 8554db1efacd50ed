/*
 * Plays one sound with its own `MediaPlayer`, which the button, the time and the scrubber reach
 * through the provider. The audio element is attached to that player, and the player's `duration`
 * then steers what is shown: a spinner while it is NaN, the controls afterwards. A failure
 * replaces element and controls with a message, until the owner takes the pill away or the
 * connection comes back.
 */
import { observer } from "mobx-react-lite";
import {
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useState,
  type ComponentProps,
  type Ref,
  type SyntheticEvent,
} from "react";
import { loggingService } from "../../core/logging/logging_service";
import { useOnlineStatus } from "../../core/network/use_online_status";
import { useKeyPress } from "../../design/events/use_key_press";
import { CircularProgress } from "../../design/core/circular_progress";
import { Delay } from "../../design/kit/delay";
import { ErrorMessage } from "../../design/kit/error_message";
import { OutsideClick } from "../../design/overlays/outside_click";
import { StyleSheet, type StyleProp } from "../../design/layout/style_sheet";
import { Colors } from "../../design/theme/colors";
import { useText } from "../../strings";
import { MediaPlayButton } from "./media_play_button";
import { MediaPlayer, MediaPlayerProvider } from "./media_player";
import { MediaScrubber } from "./media_scrubber";
import { MediaTimeIndicator } from "./media_time_indicator";
import { playableUrl } from "./media_url";
import styles from "./voice_player.module.css";

interface VoicePlayerProps extends Omit<ComponentProps<"audio">, "style" | "ref" | "onError"> {
  src: string;
  /** Somebody wants it to end, or it has ended: whoever shows the player takes it away. */
  onExit?: () => void;
  onOutsideClick?: () => void;
  /** The mouse has left it. */
  onHoverEnd?: () => void;
  /** Hears how many seconds it lasts, once that is sure. */
  onDurationKnown?: (seconds: number) => void;
  /** It can't be played. */
  onError?: () => void;
  /** Goes with the report of a failure. */
  logData?: Record<string, unknown>;
  /** Lets others play it on. */
  playerRef?: Ref<{ play(): void }>;
  style?: StyleProp;
}

/** Plays a voice in a white pill, at once unless `autoPlay` is false. */
export function VoicePlayer(props: VoicePlayerProps) {
  // Another address makes another key, so React drops the old pill with its player and its failure
  // and mounts a fresh one. Otherwise `hasFailed` would carry over to the next sound.
  return <VoicePill key={props.src} {...props} />;
}

const VoicePill = observer(function VoicePill({
  src,
  onExit,
  onOutsideClick,
  onHoverEnd,
  onDurationKnown,
  logData,
  playerRef,
  style,
  autoPlay = true,
  onError,
  ...audioProps
}: VoicePlayerProps) {
  const t = useText();
  // Made once per mount: a later change of `autoPlay` doesn't reach the player.
  const [player] = useState(() => new MediaPlayer(autoPlay));
  // The ref gets the player itself, though its type offers only `play`.
  useImperativeHandle(playerRef, () => player);
  const [hasFailed, setFailed] = useState(false);
  const isOnline = useOnlineStatus();
  const { duration } = player;

  // Both failures end here: an error event of the element and an endless duration. `logData` is
  // spread first, so details with the same key win.
  const fail = (details: Record<string, unknown>) => {
    setFailed(true);
    loggingService.error("Voice player error", { ...logData, ...details, isOnline });
    onError?.();
  };
  // NaN means not known yet and reports nothing, Infinity counts as a failure, and a finite length
  // goes to the owner. As an effect event it sees the newest callbacks without running again when
  // they change.
  const followDuration = useEffectEvent(() => {
    if (duration === Infinity) fail({ errorCode: -1, errorMessage: "Invalid duration" });
    else if (!Number.isNaN(duration)) onDurationKnown?.(duration);
  });
  // React compares dependencies with `Object.is`, so a duration that stays NaN doesn't run this
  // again.
  useEffect(() => followDuration(), [duration]);

  // With `onExit` the owner decides what follows. Without it, clearing the flag mounts a new audio
  // element, which loads the sound afresh.
  const retry = useEffectEvent(() => {
    if (!hasFailed) return;
    if (onExit) onExit();
    else setFailed(false);
  });
  // It also runs on mount, where nothing has failed yet. `hasFailed` must not become a dependency:
  // a sound that fails while online would then be retried at once, over and over.
  useEffect(() => {
    if (isOnline) retry();
  }, [isOnline]);
  useKeyPress("Escape", onExit);

  // What has failed must begin anew when it is wanted again.
  const leave = (hasFailed && onExit) || onOutsideClick;
  // After a failure `onExit` goes before `onOutsideClick`; with no handler left, outside clicks
  // aren't watched.
  return (
    <OutsideClick
      className={styles.pill}
      style={[style, hasFailed && sizes.failed]}
      disabled={!leave}
      onOutsideClick={() => leave?.()}
      onMouseLeave={onHoverEnd}
    >
      {hasFailed ? (
        <ErrorMessage
          error={t(
            isOnline ? "audioRecorder:audioPlayerNotSupportedError" : "audioRecorder:audioPlayerOfflineError",
          )}
          style={{ flexShrink: 1 }}
          textStyle={sizes.errorText}
        />
      ) : (
        <MediaPlayerProvider value={player}>
          {/* eslint-disable-next-line jsx-a11y/media-has-caption -- nobody writes down what children say */}
          <audio
            aria-label="Audio Player"
            {...audioProps}
            ref={player.attach}
            src={playableUrl(src)}
            onEnded={onExit}
            onError={(event: SyntheticEvent<HTMLAudioElement>) => {
              // Renamed to `length` because `duration` is already the player's value out there.
              const { error, currentTime, duration: length } = event.currentTarget;
              const details = { errorCode: error?.code, errorMessage: error?.message };
              fail({ ...details, currentTime, duration: length });
            }}
          />
          {Number.isNaN(duration) ? (
            <div className={styles.busy}>
              <Delay delay={250}>
                <CircularProgress size={36} />
              </Delay>
            </div>
          ) : (
            <>
              <MediaPlayButton className={styles.play} hitSlop={HIT_SLOP} />
              <div className={styles.progress}>
                <MediaTimeIndicator showTotalTime className={styles.time} />
                <MediaScrubber progressColor={Colors.black} height={4} className={styles.scrubber} />
              </div>
            </>
          )}
        </MediaPlayerProvider>
      )}
    </OutsideClick>
  );
});

/**
 * Read only when a pill renders, by which time the module has run to its end.
 */
const HIT_SLOP = { top: 9, right: 4, bottom: 9, left: 9 };

const sizes = StyleSheet.create({
  failed: { small: { width: 160 }, medium: { width: 180 }, large: { width: 200 } },
  errorText: { lineHeight: 1.3, medium: { fontSize: 10 }, large: { fontSize: 12 } },
});
