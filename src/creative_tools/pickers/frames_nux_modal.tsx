/*
 * Introduces response frames in a dialog with a picture, a short text and a link to the help
 * article. Whether it is on screen is decided elsewhere, by the isShown state of the editor's
 * hint; here it is drawn open, and both the exit button and the dialog's own closing go through
 * the hint's close. That call hides the dialog and records the hint as seen for the account.
 */
import { observer } from "mobx-react-lite";
import { use } from "react";
import { buildSettings } from "../../core/build_settings";
import { Button } from "../../design/core/button";
import { Dialog, DialogContent, DialogTitle } from "../../design/core/dialog";
import { ToolExitButton } from "../../design/kit/tool_exit_button";
import { Image } from "../../design/layout/image";
import { isSizeOrLarger, SizeClassContext } from "../../design/layout/size_class";
import { ImageAssets } from "../../design/pictures/image_assets";
import { useEditor } from "../editor_context";
import { BetaTag } from "./beta_tag";
import styles from "./frames_nux_modal.module.css";

const ARTICLE = `${buildSettings.helpCenterUrl}/hc/en-us/articles/How-to-use-frames`;

export const FramesNuxModal = observer(function FramesNuxModal() {
  const { flowType, pages, flags, framesHint } = useEditor();
  // An arrow function on the hint, so it keeps its object when taken out and passed on like this.
  const { close } = framesHint;
  const { size } = use(SizeClassContext);
  // Relies on there being a current page, which the screen ensures by drawing overlays only once
  // it has one.
  const hasFrames = pages.currentPage!.objects.some(({ type }) => type === "kivoraShortcut");
  // Both conditions must hold: someone making a template reads the second sentence even if the
  // page already has frames.
  const beginning =
    hasFrames && flowType === "present-activity"
      ? "Some activities now include frames."
      : "Creating activities just got easier with frames.";
  return (
    <Dialog open fullWidth onClose={close}>
      <header className={styles.header}>
        <ToolExitButton onPress={close} />
        <DialogTitle className={styles.title}>New Feature - Frames</DialogTitle>
        {flags.isOn("creative-tools-frames-beta-tag") && <BetaTag />}
      </header>
      <DialogContent
        className={styles.content}
        style={{ minWidth: isSizeOrLarger(size, "medium") ? 540 : 300 }}
      >
        <Image source={ImageAssets.Graphics.frames} resizeMode="contain" className={styles.picture} />
        <p>
          {beginning} These smart shapes automatically open the selected tool for students and place their
          work in the right area on the canvas. This makes it easier for students to complete activities and
          gives time back to what matters most - showing what they know!
        </p>
      </DialogContent>
      <footer className={styles.footer}>
        <Button
          variant="contained"
          testId=":learn-more-frame-btn"
          instrument="clickLearnMoreFramesNux"
          href={ARTICLE}
          target="_blank"
        >
          Learn More
        </Button>
      </footer>
    </Dialog>
  );
});
