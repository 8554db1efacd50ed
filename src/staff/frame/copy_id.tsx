import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { copyToClipboard } from "../../core/environment/clipboard";
import { Button } from "../../design/core/button";
import { Copy } from "../../design/icons/copy";

/** Takes an id along to another page. */
export function CopyId({ id, className }: { id: string; className?: string }) {
  const [copied, setCopied] = useState("");
  return (
    <Button
      size="small"
      variant="outlined"
      className={className}
      startIcon={<Copy size={16} />}
      onClick={() => void orTell(copyToClipboard(id).then(() => setCopied(id)))}
    >
      {copied === id ? "Copied" : "Copy ID"}
    </Button>
  );
}
