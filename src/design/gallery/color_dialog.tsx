/*
 * Offers a button for each color and closes the dialog with the pressed one as its answer; colors
 * must differ, being keys.
 */
import { Button } from "../core/button";
import { DialogTitle } from "../core/dialog";
import type { OpenDialog } from "../dialogs/open_dialog";

export default function ColorDialog({ dialog, colors }: { dialog: OpenDialog<string>; colors: string[] }) {
  return (
    <>
      <DialogTitle>Which Color?</DialogTitle>
      {colors.map((color) => (
        <Button key={color} onClick={() => dialog.close(color)}>
          {color}
        </Button>
      ))}
    </>
  );
}
