import { useState, type ReactNode } from "react";
import { ClientNetworkError } from "../../../core/api/api_error";
import { Button } from "../../core/button";
import { AlertMessageDialog } from "../../dialogs/alert_message_dialog";
import { Dialogs } from "../../dialogs/dialogs";
import { useErrorAlertModal } from "../../dialogs/error_alert_modal";
import { OverlayConfirmModal } from "../../dialogs/overlay_confirm_modal";
import { OverlayLoadingModal } from "../../dialogs/overlay_loading_modal";
import { SuccessModal } from "../../dialogs/success_modal";
import { ImageModal } from "../../kit/image_modal";
import { Popups } from "../../kit/popups";
import { ImageAssets } from "../../pictures/image_assets";
import { States } from "../states";

const { Graphics, Icons } = ImageAssets;
const lost = "Deleted work cannot be recovered.";

export default function DialogsGroup() {
  const [shown, setShown] = useState<ReactNode>();
  const [error, setError] = useState<ClientNetworkError>();
  const errorModal = useErrorAlertModal(error);
  const [answer, setAnswer] = useState("");
  const close = () => setShown(undefined);

  const openers: Record<string, () => unknown> = {
    ok: () => Dialogs.ok("Post Saved", "You find it in your journal.", { useBackdrop: true }),
    error: () => Dialogs.error("Unable to Record", "Allow the microphone and try again.", {}, "NotAllowed"),
    confirm: () => Dialogs.confirm("Leave Without Saving?", "Your changes will be lost."),
    danger: () => Dialogs.danger("Permanently Delete Post?", lost, { confirmLabel: "Delete" }),
    useErrorAlertModal: () => setError(new ClientNetworkError("offline")),
    AlertMessageDialog: () =>
      setShown(
        <AlertMessageDialog
          messageObj={{ title: "Codes Printed", message: "Hand them out to your students." }}
          handleCloseAlertDialog={close}
        />,
      ),
    SuccessModal: () => setShown(<SuccessModal open onClose={close} message="Changes saved" />),
    OverlayConfirmModal: () =>
      setShown(
        <OverlayConfirmModal
          icon={Icons.checkmark_fill_green}
          title="12 Students Added"
          details="They can sign in now."
          onOkPressed={close}
        />,
      ),
    "OverlayConfirmModal, a choice": () =>
      setShown(
        <OverlayConfirmModal
          title="Add 12 students to Room 12 Explorers?"
          details="Their families will be told."
          okText="Add Students"
          cancelText="Cancel"
          onOkPressed={close}
          onCancelPressed={close}
        />,
      ),
    OverlayLoadingModal: () => {
      setShown(<OverlayLoadingModal />);
      setTimeout(close, 2000);
    },
    "ImageModal.show": () =>
      ImageModal.show(
        "Re-Record Your Video?",
        Graphics.video_recording_limit,
        "You can have one video per page. Do you want to re-record?",
        { text: "Re-Record", iconSource: Icons.video_tool_white, testID: ":re-record", onPress: () => {} },
        { text: "Cancel", testID: ":cancel-re-record", onPress: () => {} },
      ),
    "ImageModal.danger": () =>
      ImageModal.danger("Delete 2 Pages?", Graphics.delete_post, lost, {
        text: "Delete and Start Over",
        iconSource: Icons.delete_white,
        testID: ":delete-post",
        onPress: () => {},
      }),
    "ImageModal, title below": () =>
      ImageModal.show(
        "Messages is not available for your class",
        Icons.students_in_class,
        "Your teacher can change how you sign in.",
        { text: "", testID: ":ok-button", onPress: () => {} },
        null,
        false,
        true,
      ),
    "Popups.success": () => {
      const remove = Popups.success("Invitations Sent", "12 families will hear from you.");
      setTimeout(remove, 3000);
    },
  };

  return (
    <States of="Dialogs and overlays">
      {Object.entries(openers).map(([name, open]) => (
        <Button
          key={name}
          variant="outlined"
          onClick={async () => setAnswer(`${name}: ${String(await open())}`)}
        >
          {name}
        </Button>
      ))}
      <output data-testid="answer">{answer}</output>
      {shown}
      {errorModal}
    </States>
  );
}
