/*
 * Leads a new family member through a few picture slides in a dialog. The index alone decides what
 * is shown; Next raises it and closes the dialog at the end, Back lowers it.
 */
import { useEffect, useState } from "react";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { ModalHeader } from "../../../console/elements/modal_header";
import { BackButton, NextButton } from "../../../console/elements/square_buttons";
import { trackingService } from "../../../console/tracking/tracking_service";
import { DialogContent } from "../../../design/core/dialog";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import styles from "./family_welcome.module.css";

const { NUX } = IMAGE_PATHS;

const SLIDES = [
  {
    picture: NUX.new_family_nux1,
    text: "Your child will add posts to Kivora to share their learning with you.",
  },
  { picture: NUX.new_family_nux2, text: "When your child posts something new, you’ll get notified." },
  {
    picture: NUX.new_family_nux3,
    text: "Ask your child about what they posted to start a conversation about their day!",
  },
];

/** Greets who has just made a family account. */
export default function FamilyWelcome({ dialog }: { dialog: OpenDialog }) {
  const [index, setIndex] = useState(0);
  // The index can't leave the list: Back is drawn from the second slide on, and goOn stops at the
  // last.
  const { picture, text } = SLIDES[index]!;
  // Counts a view for each slide shown, also on going back. The name is the picture's last path
  // segment: "a/b/c.png" gives "c.png".
  useEffect(() => {
    trackingService.trackCustomPageView(`newUserNUX/newFamily/${picture.split("/").at(-1)}`);
  }, [picture]);
  // With three slides, 0 and 1 go on and 2 dismisses.
  const goOn = () => (index < SLIDES.length - 1 ? setIndex(index + 1) : dialog.dismiss());
  return (
    <>
      <ModalHeader title="Welcome to Kivora" endButton={<NextButton autoFocus onClick={goOn} />}>
        {index > 0 && <BackButton onClick={() => setIndex(index - 1)} />}
      </ModalHeader>
      <DialogContent className={styles.slide} aria-live="polite">
        <img key={picture} src={picture} alt="" />
        <p>{text}</p>
      </DialogContent>
    </>
  );
}
