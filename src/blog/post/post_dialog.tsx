/*
 * Wraps a single loaded post in a dialog with a header and an exit button. It hands the blog it
 * was given down as context, and the post reports its zoom back up to here.
 */
import { useState } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { DialogContent } from "../../design/core/dialog";
import { BlogContext, type Blog } from "../blog";
import { LoadedPost } from "./loaded_post";
import styles from "./post_dialog.module.css";

interface PostDialogProps {
  blog: Blog;
  itemId: string;
  startPageIndex?: number;
  activePayloadIndex?: number;
}

/** A post of the feed, large. */
export default function PostDialog({ blog, ...post }: PostDialogProps) {
  // Set by the post and read by the exit button: while content is zoomed, the gesture that closes
  // the dialog is off.
  const [isZoomed, setZoomed] = useState(false);
  return (
    <BlogContext value={blog}>
      <div className={styles.dialog}>
        <ModalHeader title="Kivora Item">
          <ExitButton disableCloseModalGesture={isZoomed} />
        </ModalHeader>
        <DialogContent className={styles.body}>
          <LoadedPost {...post} onSetContentZoomed={setZoomed} />
        </DialogContent>
      </div>
    </BlogContext>
  );
}
