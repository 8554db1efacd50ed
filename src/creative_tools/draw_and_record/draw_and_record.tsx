import { observable } from "mobx";
import { AssetOrigin, createAssetFileName } from "../../core/assets/asset_data";
import { deviceInfo } from "../../core/environment/device_info";
import { NativeBridge } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import { WebEvents } from "../../design/events/web_events";
import { Image } from "../../design/layout/image";
import { chooseWithPicture } from "../../design/dialogs/choose_with_picture";
import { ImageAssets } from "../../design/pictures/image_assets";
import { Colors } from "../../design/theme/colors";
import {
  ObjectLocking,
  type CanvasSceneData,
  type DrawingState,
  type KivoraShortcut,
  type KivoraVideo,
  type SavedObject,
} from "../../canvas";
import {
  countDown,
  RecordingSession,
  RecordingState,
  ScreenRecorder,
  VideoOrigin,
  type ScreenRecording,
} from "../../media";
import { placeAssets } from "../assets/place_assets";
import { showFailure } from "../assets/show_failure";
import type { CanvasStore } from "../drawing/canvas_store";
import { insertBlankPage, selectPage } from "../pages/page_operations";
import { showRecordingUnsupported } from "./unsupported_alerts";

const LONGEST_RECORDING_S = 300;

/** On which the phone app tells that it goes to the background, or has ended a recording. */
const CHANNELS = { Background: "applicationWillEnterBackground", Cancelled: "cancelAudioRecording" };

/** A film that has left its page for a new one. */
interface ReplacedFilm {
  film: SavedObject;
  pageId: string;
  /** Among the objects of the page. */
  index: number;
  /** Had been filled by it, and is there for the new one. */
  frame?: KivoraShortcut;
}

/** Films the page with the voice that explains it, over several pages if need be. */
export class DrawAndRecord {
  readonly recorder: ScreenRecorder;
  readonly session: RecordingSession<ScreenRecording>;
  /** From the end of a recording until it is on its page. */
  @observable accessor isPlacing = false;

  /** The response frame that the recording is for. */
  frame: KivoraShortcut | undefined;

  #replaced: ReplacedFilm | undefined;
  #firstPageId: string | undefined;
  #lastPageId: string | undefined;
  #start: { page?: CanvasSceneData; time: number } | undefined;
  #pauseCount = 0;

  constructor(private readonly canvas: CanvasStore) {
    const { flags } = canvas;
    this.recorder = ScreenRecorder.create(
      flags.isOn("enable-per-change-frame-capture"),
      flags.isOn("use-vp8-codec-for-web-screen-recording"),
    );
    this.session = new RecordingSession(this.recorder, {
      name: "Draw+Record",
      devices: { audio: true },
      maxTimeMs: flags.number("max-video-recording-duration", LONGEST_RECORDING_S) * 1000,
      showUnsupportedAlert: showRecordingUnsupported,
      countDown: (signal) =>
        countDown(
          {
            seconds: 3,
            showBackDrop: true,
            contentLocation: "center",
            countdownMessage: "Record your screen and voice in... ",
            countdownCompleteMessage: "Record your screen and voice in... GO!",
            completeButtonTitle: "Start Recording",
            countdownType: "drawAndRecord",
            graphic: (
              <Image
                source={ImageAssets.Graphics.draw_plus_voice}
                resizeMode="contain"
                style={{
                  width: 320,
                  aspectRatio: 3.140625,
                  maxWidth: "80vw",
                  padding: 12,
                  borderRadius: 12,
                  backgroundColor: Colors.white,
                }}
              />
            ),
          },
          signal,
        ),
      onStateChanged: (state, previous) => this.#onStateChanged(state, previous),
      onGrown: () => this.#keep(this.recorder.readFilm()),
      onRecorded: (recording) => void this.#place(recording),
      onGivenUp: () => this.#end(),
    });
  }

  /** Answers the function that gives the microphone back when the editor goes. */
  open(): () => void {
    const { Background, Cancelled } = CHANNELS;
    const tokens = [
      NativeBridge.subscribeToChannel(Background, () => {
        void this.session.pause();
        WebEvents.dispatch("audio:recording:pause");
      }),
      // Who records a voice is told why.
      NativeBridge.subscribeToChannel<{ error?: unknown } | undefined>(Cancelled, (change) =>
        WebEvents.dispatch("audio:recording:cancel", change?.error),
      ),
    ];
    return () => {
      NativeBridge.unsubscribeFromChannel(Background, tokens[0]);
      NativeBridge.unsubscribeFromChannel(Cancelled, tokens[1]);
      this.session.dispose();
    };
  }

  /** Into a response frame, or onto the page itself. */
  async start(frame?: KivoraShortcut): Promise<void> {
    if (deviceInfo.isSafari) {
      await showRecordingUnsupported();
      return;
    }
    this.frame = frame;
    this.#firstPageId = this.#pageId;
    await this.session.start();
  }

  /**
   * Takes an earlier film off the page on screen, for the one that has just begun: if nothing comes of that, it is back. A
   * response frame that it had filled is there again, to be filled anew.
   */
  replace(earlier: KivoraVideo): void {
    const { selection, editing } = this.canvas.scene!;
    // The countdown has hidden it.
    const film = { ...earlier.toObject(), visible: true } as SavedObject;
    const index = selection.objects().indexOf(earlier);
    this.frame = editing.removeVideo(VideoOrigin.SCREEN_RECORDING, earlier.videoId ?? undefined);
    this.#replaced = { film, pageId: this.#pageId!, index, frame: this.frame };
  }

  /** Call it before another page is shown. The poster shows the first one. */
  noteLeavingPage(): void {
    if (!this.session.state.isActive()) return;
    const { scene } = this.canvas;
    scene?.view.hidePlayButtons();
    this.recorder.setIsMultipageRecording();
    scene?.view.showPlayButtons();
  }

  get #pageId(): string | undefined {
    return this.canvas.pages.currentPageId;
  }

  #onStateChanged(state: RecordingState, previous: RecordingState): void {
    const { scene } = this.canvas;
    WebEvents.dispatch("canvas:recordingstate:changed", {
      previousState: previous,
      newState: state,
      action: state.compareToPrevious(previous),
    });
    if (state.isRecording()) {
      if (previous.isPaused()) this.#pauseCount++;
      else this.#noteStart();
    } else if (state === RecordingState.STOPPING) {
      this.#lastPageId = this.#pageId;
      // Neither the last picture nor the poster shows them.
      scene?.view.hidePlayButtons();
      this.isPlacing = true;
      this.#logEnd(false);
    } else if (state.isOff()) {
      if (previous === RecordingState.STOPPING) scene?.view.showPlayButtons();
      else if (previous.isActive()) this.#logEnd(true);
    }
  }

  #noteStart(): void {
    this.#start = { page: this.canvas.pages.currentPage, time: Date.now() };
    this.#pauseCount = 0;
  }

  #logEnd(canceledRecording: boolean): void {
    const { page, time = 0 } = this.#start ?? {};
    loggingService.info("Draw+Record stats", {
      drawingStateChanged: this.canvas.pages.currentPage !== page,
      timeElapsed: Date.now() - time,
      recordingTime: this.recorder.getElapsedTimeMs(),
      pauseCount: this.#pauseCount,
      canceledRecording,
    });
  }

  async #place(recording: ScreenRecording): Promise<void> {
    const { pages } = this.canvas;
    this.#keep(recording.file);
    try {
      if (!(await pages.untilCanLeavePage())) return;
      const isOnNewPage = await this.#showPageFor(recording);
      const { thumbnail, mimeType } = recording;
      const video = {
        ...recording,
        fileName: createAssetFileName(AssetOrigin.ScreenRecording, mimeType),
        thumbnail: thumbnail && {
          ...thumbnail,
          fileName: createAssetFileName(AssetOrigin.ScreenRecordingThumbnail, thumbnail.mimeType),
        },
        options: {
          // On its own it gives the page its shape, which mustn't follow what shrinks into a frame.
          scale: this.frame ? undefined : 1,
          lockStatus: ObjectLocking.LOCK_STATUS.UNLOCKED,
          metadata: { origin: VideoOrigin.SCREEN_RECORDING },
        },
      };
      await placeAssets(this.canvas, [video], { shortcutToReplace: this.frame });
      this.#replaced = undefined;
      if (isOnNewPage) void tellOfNewPage();
    } catch (error) {
      if (!pages.editor.closing.aborted) await showFailure("Draw and Record", error);
    } finally {
      this.#end();
    }
  }

  /** Until the page has it, it would go with the tab. */
  #keep(film?: Blob): void {
    this.canvas.pages.editor.keepRecording(film);
  }

  #end(): void {
    this.isPlacing = false;
    this.#keep();
    void this.#bringBack(this.#replaced);
    this.#replaced = undefined;
  }

  async #bringBack(replaced: ReplacedFilm | undefined): Promise<void> {
    const { pages } = this.canvas;
    if (replaced && (await pages.untilCanLeavePage())) pages.travel((state) => withFilm(state, replaced));
  }

  /**
   * A recording of one page stays there, and one for a response frame goes to the frame. That of several pages gets a new
   * first one: answers true then.
   */
  async #showPageFor({ isMultipageRecording }: ScreenRecording): Promise<boolean> {
    const { pages } = this.canvas;
    const pageId = this.frame ? this.#firstPageId : isMultipageRecording ? undefined : this.#lastPageId;
    if (pageId && pages.drawingState!.pageIdList.includes(pageId)) {
      selectPage(pages, pageId);
      return false;
    }
    await insertBlankPage(pages, 0);
    return true;
  }
}

/** In its place beneath what was drawn since, unless Undo has brought it back by then. */
function withFilm(state: DrawingState, { film, pageId, index, frame }: ReplacedFilm): DrawingState {
  if (!state.pageIdList.includes(pageId)) return state;
  const page = state.currentFabricData(pageId);
  if (page.objects.some(({ videoSrc }) => videoSrc === film.videoSrc)) return state;
  const objects = page.objects.filter(({ guid }) => !frame || guid !== frame.guid);
  objects.splice(index, 0, film);
  return state
    .switchPageTo(pageId)
    .pushFabricData({ ...page, objects })
    .switchPageTo(state.currentPageId);
}

async function tellOfNewPage(): Promise<void> {
  await chooseWithPicture(
    {
      title: "Recording Added to New Page",
      picture: ImageAssets.Graphics.recording_page_zip_up,
      message:
        "Your multipage recording was added to a new page. The rest of your work is still on the following pages.",
    },
    { ok: { text: "OK", tone: "NEUTRAL", testId: ":ok-button" } },
  );
}
