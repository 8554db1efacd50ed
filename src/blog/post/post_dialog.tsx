import { useState } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { BlogContext, type Blog } from "../blog";
import { LoadedPost } from "./loaded_post";
import styles from "./post_dialog.module.css";

interface PostDialogProps {
  blog: Blog;
  itemId: string;
  startPageIndex?: number;
  activePayloadIndex?: number;
  dialog: OpenDialog;
}

/** A post of the feed, large. */
export default function PostDialog({ blog, dialog, ...post }: PostDialogProps) {
  const [isZoomed, setZoomed] = useState(false);
  return (
    <BlogContext value={blog}>
      <div className={styles.dialog}>
        <ModalHeader title="Kivora Item">
          <ExitButton disableCloseModalGesture={isZoomed} onClick={() => dialog.close()} />
        </ModalHeader>
        <div className={styles.body}>
          <LoadedPost {...post} onSetContentZoomed={setZoomed} />
        </div>
      </div>
    </BlogContext>
  );
}
