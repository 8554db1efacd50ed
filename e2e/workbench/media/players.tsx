/*
 * Renders one arrangement of film or voice players, picked by the name after "#". The media are
 * made in the page itself: a film recorded from a canvas, a computed tone and caption files, each
 * handed over as an object URL. The film is awaited before the first render, since the players
 * read it from a constant of the module.
 */
import { StrictMode, useState, type CSSProperties } from "react";
import { createRoot } from "react-dom/client";
import { flagStore } from "../../../src/core/flags/flag_store";
import { LayoutSizeProvider } from "../../../src/design/layout/layout_size_provider";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { VideoPlayer, type VideoPlayerProps } from "../../../src/media/players/video_player";
import { VoicePlayer } from "../../../src/media/players/voice_player";
import { createWavFile } from "../../../src/media/recording/wav_file";
import { loadi18nNamespaces } from "../../../src/strings";

/** A short film. As the browser records it, it doesn't say how long it is. */
async function makeFilm(): Promise<string> {
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width: 320, height: 180 });
  const context = canvas.getContext("2d")!;
  const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: "video/webm;codecs=vp8" });
  const parts: Blob[] = [];
  recorder.addEventListener("dataavailable", ({ data }) => parts.push(data));
  // Listens before the recorder starts. The browser delivers the last data before "stop", so
  // `parts` is complete once this settles.
  const end = new Promise((stopped) => recorder.addEventListener("stop", stopped));
  recorder.start();
  // Recording runs in real time, hence the waits: 15 frames of 100 ms make about 1.5 seconds. Each
  // frame is painted in a new hue, from 0 to 336 in steps of 24, because the stream takes a frame
  // only when the canvas is painted.
  for (let frame = 0; frame < 15; frame++) {
    context.fillStyle = `hsl(${frame * 24} 60% 75%)`;
    context.fillRect(0, 0, 320, 180);
    await new Promise((next) => setTimeout(next, 100));
  }
  recorder.stop();
  await end;
  return URL.createObjectURL(new Blob(parts, { type: "video/webm" }));
}

/**
 * One cue from 0 to 9 seconds, which outlasts the film of about 1.5 seconds. The empty line after
 * the header is part of the format.
 */
const captionsOf = (words: string) =>
  URL.createObjectURL(new Blob([`WEBVTT\n\n00:00.000 --> 00:09.000\n${words}`], { type: "text/vtt" }));

/**
 * A quiet sine: its peak of 900 compares with 32,767, the most a 16-bit sample holds.
 */
const sound = URL.createObjectURL(
  createWavFile([Int16Array.from({ length: 16_000 }, (_, index) => 900 * Math.sin(index / 9))], 8000),
);

/**
 * Made outside `Film`, so the same map is there when the player is taken away and mounted again by
 * "Look again". All films on the page share it.
 */
const places = new Map<string, number>();

function Film({ place, ...props }: Partial<VideoPlayerProps> & { place?: CSSProperties }) {
  const [isShown, setShown] = useState(true);
  if (!isShown)
    return (
      <>
        <p>The film is gone</p>
        <button onClick={() => setShown(true)}>Look again</button>
      </>
    );
  // `film` is assigned further down. That works because this runs only at rendering, after the
  // assignment. The props come last, so a piece can replace the source or the size, while `place`
  // only adds to the style.
  return (
    <VideoPlayer
      src={film}
      width={480}
      height={270}
      places={places}
      exitPlayback={() => setShown(false)}
      style={{ position: "absolute", top: 40, left: 40, ...place }}
      {...props}
    />
  );
}

const [english, spanish] = [captionsOf("Look!"), captionsOf("¡Mira!")];
const captions = [
  { languageCode: "en", captionSrc: english },
  { languageCode: "es", captionSrc: spanish },
  { languageCode: "fr" },
];

const pieces = {
  film: () => <Film captions={captions} />,
  one: () => <Film captions={captions.slice(0, 1)} />,
  turned: () => <Film angle={90} place={{ transform: "rotate(90deg)", top: 150 }} />,
  small: () => (
    <>
      <Film width={200} height={100} />
      <Film width={150} height={90} place={{ top: 200 }} />
    </>
  ),
  broken: () => (
    <>
      <Film src="/no.mp4" />
      <Film src="/no.mp4" isTranscoding width={200} height={100} place={{ top: 350 }} />
    </>
  ),
  voice: () => (
    <div style={{ width: 145, margin: 40 }}>
      <VoicePlayer src={sound} autoPlay={false} onExit={() => (document.title = "The voice is gone")} />
    </div>
  ),
  brokenVoice: () => (
    <div style={{ width: 145, margin: 40 }}>
      <VoicePlayer src="javascript:alert(1)" />
    </div>
  ),
};

const piece = location.hash.slice(1) as keyof typeof pieces;
/**
 * The lower case lets "brokenVoice" match as well as "voice"; both skip the wait for a film they
 * don't show.
 */
const film = piece.toLowerCase().includes("voice") ? "" : await makeFilm();
await loadi18nNamespaces();
flagStore.take({ "video-captions-mode": "ON" });
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <LayoutSizeProvider>{pieces[piece]()}</LayoutSizeProvider>
    <OverlayHost />
  </StrictMode>,
);
