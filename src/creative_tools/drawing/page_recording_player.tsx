import { observer } from "mobx-react-lite";
import { FilmSource } from "../../media";
import { useEditor } from "../editor_context";
import styles from "./page_recording_player.module.css";

/** Older screen recordings are no object of their page, but cover all of it. */
export const PageRecordingPlayer = observer(function PageRecordingPlayer() {
  const { pages, canvas } = useEditor();
  const { videoUrl, thumbnailUrl } = pages.drawingState!.currentVideoData()!;
  return (
    <div className={styles.cover} inert={canvas.isDisabled}>
      {/* oxlint-disable-next-line jsx-a11y/media-has-caption -- these recordings never had any */}
      <video key={videoUrl} controls poster={thumbnailUrl ?? undefined} className={styles.video}>
        <FilmSource url={videoUrl} />
      </video>
    </div>
  );
});
