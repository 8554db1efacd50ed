import { observer } from "mobx-react-lite";
import { CheckButton } from "../../console/elements/square_buttons";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { FileUploadModal } from "../../media";
import { AddFileView } from "./add_files/add_file_view";
import { CreateScreenIcons } from "./create_screen_icons";
import { NoteField } from "./note_field";
import { PostBar } from "./post_bar";
import type { PostMaker } from "./post_maker";
import { Waiting } from "./waiting";
import styles from "./making.module.css";

/** The steps in which a new post begins. The editor has a screen of its own. */
export const CreateItem = observer(function CreateItem({ maker }: { maker: PostMaker }) {
  const { modalState, currentItemType, creation } = maker;
  const isChoosing = modalState === null || modalState === "choose_type";
  const hasNext = !isChoosing && (currentItemType !== "upload_file" || creation.photos.images.length > 0);
  return (
    <div className={styles.screen}>
      <PostBar maker={maker} isExit={isChoosing}>
        {hasNext && (
          <CheckButton
            aria-label="Save and go to next page"
            disabled={modalState === "uploading_file" || creation.photos.isLoading}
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
        {modalState === "uploading_file" && <Waiting>Uploading...</Waiting>}
        {modalState === "create_item" && currentItemType === "text" && <NoteField maker={maker} />}
        {modalState === "create_item" && currentItemType === "upload_file" && (
          <AddFileView steps={creation} />
        )}
      </div>
      {isMobileWebviewApp() && (
        <FileUploadModal
          open={creation.isFileSheetOpen}
          onSelectImages={creation.addPhotos}
          onSelectVideo={creation.addVideo}
          onSelectAudio={creation.addAudio}
          onSelectPDF={(pdf, tags) => void creation.addPdf({ file: pdf.file!, name: pdf.fileName }, tags)}
          onClose={creation.closeFileSheet}
        />
      )}
    </div>
  );
});
