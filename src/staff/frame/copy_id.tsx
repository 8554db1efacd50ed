/*
 * A button that copies an id and then says so.
 */
import { useState } from "react";
import { Button } from "../../design/core/button";
import { copyText } from "../../design/dialogs/copy_text";
import { Copy } from "../../design/icons/copy";

/** Takes an id along to another page. */
export function CopyId({ id, className }: { id: string; className?: string }) {
  // Holds the copied id instead of a flag: when the button is given another id, the label returns
  // to "Copy ID" without a reset.
  const [copied, setCopied] = useState("");
  return (
    <Button
      size="small"
      variant="outlined"
      className={className}
      startIcon={<Copy size={16} />}
      onClick={() => void copyText(id).then((isCopied) => isCopied && setCopied(id))}
    >
      {copied === id ? "Copied" : "Copy ID"}
    </Button>
  );
}
