import { when } from "mobx";
import { observer } from "mobx-react-lite";
import {
  useCallback,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
  type ComponentProps,
  type Ref,
  type SyntheticEvent,
} from "react";
import { flagStore } from "../../core/flags/flag_store";
import { useOnlineStatus } from "../../core/network/use_online_status";
import { loggingService } from "../../core/logging/logging_service";
import { CircularProgress } from "../../design/core/circular_progress";
import { Delay } from "../../design/kit/delay";
import { ToolImageButton } from "../../design/kit/tool_image_button";
import { OutsideClick } from "../../design/overlays/outside_click";
import type { StyleProp } from "../../design/layout/style_sheet";
import { ImageAssets } from "../../design/pictures/image_assets";
import { getLanguageName } from "../../strings/language_names";
import { CaptionsMenuButton } from "./captions_menu_button";
import { FadingMediaControls } from "./fading_media_controls";
import { FilmSource } from "./film_source";
import { leaveFullscreen } from "./fullscreen";
import { MediaFullscreenButton } from "./media_fullscreen_button";
import { MediaPlayButton } from "./media_play_button";
import { MediaPlayer, MediaPlayerProvider } from "./media_player";
import { MediaScrubber } from "./media_scrubber";
import { MediaTimeIndicator } from "./media_time_indicator";
import { MediaVolumeButton } from "./media_volume_button";
import { PlayPauseRegion } from "./play_pause_region";
import {
  getCanViewVideoCaptions,
  rememberCaptionLanguage,
  showPreferredCaptions,
} from "./preferred_captions";
import { VideoErrorNotice } from "./video_error_notice";
import styles from "./video_player.module.css";

interface VideoCaption {
  languageCode: string;
  /** The address of the file. Without one there is nothing to show. */
  captionSrc?: string | null;
}

export interface VideoPlayerProps extends Omit<
  ComponentProps<"video">,
  "style" | "ref" | "width" | "height"
> {
  src: string;
  /** Somebody wants the film to end, or it has ended: whoever shows the player takes it away. */
  exitPlayback: () => void;
  /** Pixels. In a small box there are fewer controls. */
  width: number;
  height: number;
  /** Degrees by which the box is turned on the screen. */
  angle?: number;
  captions?: readonly VideoCaption[];
  /** The service still works on the film. */
  isTranscoding?: boolean;
  /** Goes with the report of a failure. */
  logData?: Record<string, unknown>;
  videoRef?: Ref<HTMLVideoElement | null>;
  /** Where films were left, in seconds by their address: from there this one goes on. */
  places?: Map<string, number>;
  /** The part that takes the focus when the film is opened with the keyboard. */
  playPauseRegionRef?: Ref<HTMLDivElement>;
  style?: StyleProp;
}

/** Plays a film in its place on the page. */
export function VideoPlayer(props: VideoPlayerProps) {
  return <VideoBox key={props.src} {...props} />;
}

/** Who has seen so much of a film begins anew. */
const END_S = 0.5;

type Phase = "loading" | "ready" | "failed";

const VideoBox = observer(function VideoBox({
  src,
  exitPlayback,
  width,
  height,
  angle,
  captions = [],
  isTranscoding,
  logData,
  videoRef,
  places,
  playPauseRegionRef,
  style,
  autoPlay,
  onLoadedData,
  onError,
  ...videoProps
}: VideoPlayerProps) {
  const [player] = useState(() => new MediaPlayer(autoPlay));
  const [phase, setPhase] = useState<Phase>("loading");
  const [isMenuShown, setMenuShown] = useState(false);
  const isOnline = useOnlineStatus();
  const canViewCaptions = getCanViewVideoCaptions(flagStore.value("video-captions-mode"));
  const shownCaptions = canViewCaptions ? captions.filter(({ captionSrc }) => captionSrc) : [];
  const video = useRef<HTMLVideoElement>(null);
  useImperativeHandle(videoRef, () => video.current!);

  const attach = useCallback(
    (element: HTMLVideoElement) => {
      video.current = element;
      element.preload = "auto";
      const detach = player.attach(element);
      const stopCaptions = showPreferredCaptions(element);
      return () => {
        detach();
        stopCaptions();
      };
    },
    [player],
  );

  const fail = (event: SyntheticEvent<HTMLElement>) => {
    if (phase === "failed") return;
    const { error, currentTime, duration } = video.current!;
    loggingService.error("Video player error", {
      ...logData,
      videoErrorCode: error?.code,
      videoErrorMessage: error?.message,
      currentTime,
      duration,
      isTranscoding,
    });
    setPhase("failed");
    onError?.(event as SyntheticEvent<HTMLVideoElement>);
  };

  useEffect(() => {
    const place = places?.get(src) ?? 0;
    const goOn = when(
      () => Number.isFinite(player.duration),
      () => place && player.seek(place),
    );
    return () => {
      goOn();
      if (player.time) places?.set(src, player.time < player.duration - END_S ? player.time : 0);
    };
  }, [player, places, src]);

  const retry = useEffectEvent(() => {
    if (phase !== "failed") return;
    setPhase("loading");
    exitPlayback();
    video.current?.load();
  });
  useEffect(() => {
    if (isOnline) retry();
  }, [isOnline]);

  return (
    <OutsideClick
      className={styles.box}
      style={[{ width, height }, style]}
      disabled={isMenuShown}
      onOutsideClick={exitPlayback}
      // Whoever presses a film that didn't come wants to try it again, and it may cover the whole page.
      onClick={phase === "failed" ? () => exitPlayback() : undefined}
    >
      <MediaPlayerProvider value={player}>
        {/* eslint-disable-next-line jsx-a11y/media-has-caption -- most films of children have none */}
        <video
          playsInline
          crossOrigin="anonymous"
          poster={ImageAssets.Icons.transparent_1x1}
          // Loaded earlier than it is there, it would be ready before anybody hears of that.
          preload="none"
          {...videoProps}
          ref={attach}
          className={styles.video}
          onLoadedData={(event) => {
            const { videoWidth, videoHeight } = event.currentTarget;
            if (!videoWidth || !videoHeight) return fail(event);
            setPhase("ready");
            onLoadedData?.(event);
          }}
          onError={fail}
          onEnded={() => {
            leaveFullscreen(player.element);
            exitPlayback();
          }}
        >
          <FilmSource url={src} />
          {shownCaptions.map(({ languageCode, captionSrc }) => (
            <track
              key={languageCode}
              kind="captions"
              srcLang={languageCode}
              src={captionSrc!}
              label={getLanguageName(languageCode) ?? languageCode}
            />
          ))}
        </video>
        {phase !== "failed" && (
          <FadingMediaControls>
            <div className={styles.shade} />
            <PlayPauseRegion ref={playPauseRegionRef} />
            {height > 120 && (
              <ToolImageButton
                testID=":exit-video-playback"
                accessibilityLabel="Exit video playback"
                imageSrc={ImageAssets.Icons.x_white}
                imageProps={{ style: { width: 20, height: 20 } }}
                className={styles.exit}
                onPress={exitPlayback}
              />
            )}
            <MediaPlayButton inverted className={styles.play} />
            {width > 160 && <MediaTimeIndicator showTotalTime={width > 220} className={styles.time} />}
            {shownCaptions.length > 0 && (
              <CaptionsMenuButton
                className={styles.captions}
                onChangeCaptionMenuShown={setMenuShown}
                onChangeShownTextTrack={(track) => rememberCaptionLanguage(track?.language)}
              />
            )}
            {width > 160 && <MediaVolumeButton inverted className={styles.volume} />}
            <MediaFullscreenButton inverted className={styles.fullscreen} />
            <MediaScrubber angle={angle} className={styles.scrubber} />
          </FadingMediaControls>
        )}
        {/* Where browsers want a press before they play, phones load nothing until then. */}
        {phase === "loading" && !player.paused && (
          <div className={styles.busy}>
            <Delay delay={250}>
              <CircularProgress size={width > 160 ? 36 : 20} />
            </Delay>
          </div>
        )}
        {phase === "failed" && (
          <VideoErrorNotice
            isTranscoding={isTranscoding}
            isOnline={isOnline}
            videoWidth={width}
            videoHeight={height}
          />
        )}
      </MediaPlayerProvider>
    </OutsideClick>
  );
});
