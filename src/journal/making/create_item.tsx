/*
 * Draws the opening steps of a new post, choosing what to show from the step and the kind of post.
 * First come the kinds to choose from, then a note field, the file view or a waiting text. The
 * state lives in the maker's post and creation objects, and what the person does goes back to them
 * through creation's methods or the maker's next.
 */
import { observer } from "mobx-react-lite";
import { CheckButton } from "../../console/elements/square_buttons";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { LatePart } from "../../design/dialogs/late_part";
import { FileUploadModal } from "../../media";
import { CreateScreenIcons } from "./create_screen_icons";
import { NoteField } from "./note_field";
import { PostBar } from "./post_bar";
import type { PostMaker } from "./post_maker";
import { Waiting } from "./waiting";
import styles from "./making.module.css";

const AddFileView = lazyComponent(() => import("./add_files/add_file_view"));

/** The steps in which a new post begins. The editor has a screen of its own. */
export const CreateItem = observer(function CreateItem({ maker }: { maker: PostMaker }) {
  const { post, creation } = maker;
  const { step, itemType, photos } = post;
  // No step at all counts as choosing, so the screen has something to show before a step is set.
  // The bar's button is then marked as an exit.
  const isChoosing = step === null || step === "choose_type";
  // A post of files gets its button only when it has a photo, whereas a text post gets it at once,
  // even while empty. The button is disabled while photos load, as going on would lose those still
  // on their way.
  const hasNext = !isChoosing && (itemType !== "upload_file" || photos.images.length > 0);
  // In the phone app's web view a sheet of its own feeds photos, films, sounds and PDFs straight
  // to creation. Closing it and failing to load it call the same closeFileSheet.
  return (
    <div className={styles.screen}>
      <PostBar maker={maker} isExit={isChoosing}>
        {hasNext && (
          <CheckButton
            aria-label="Save and go to next page"
            disabled={step === "uploading_file" || photos.isLoading}
            onClick={() => void maker.next()}
          />
        )}
      </PostBar>
      <div className={styles.content}>
        {isChoosing &&
          (creation.isLoading ? (
            <Waiting>Loading...</Waiting>
          ) : (
            <CreateScreenIcons onChooseType={(type) => creation.chooseType(type)} />
          ))}
        {step === "uploading_file" && <Waiting>Uploading...</Waiting>}
        {step === "create_item" && itemType === "text" && <NoteField post={post} />}
        {step === "create_item" && itemType === "upload_file" && (
          <LatePart name="addFiles" isNeeded fallback={<Waiting />}>
            <AddFileView steps={creation} />
          </LatePart>
        )}
      </div>
      {isMobileWebviewApp() && (
        <LatePart name="fileSheet" isNeeded={creation.isFileSheetOpen} onFailure={creation.closeFileSheet}>
          <FileUploadModal
            open={creation.isFileSheetOpen}
            onSelectImages={creation.addPhotos}
            onSelectVideo={creation.addVideo}
            onSelectAudio={creation.addAudio}
            onSelectPDF={(pdf, tags) => void creation.addPdf({ file: pdf.file!, name: pdf.fileName }, tags)}
            onClose={creation.closeFileSheet}
          />
        </LatePart>
      )}
    </div>
  );
});
