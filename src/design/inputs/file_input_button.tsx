import { useRef, type ReactNode } from "react";
import { Button, type ButtonProps } from "../core/button";

interface FileInputButtonProps extends Omit<ButtonProps, "onClick"> {
  /** File types and endings, like "text/vtt" and ".webvtt". */
  acceptFormats: readonly string[];
  onSelectFile: (file: File) => void;
  children: ReactNode;
}

/** A button that opens the file chooser. */
export function FileInputButton({ acceptFormats, onSelectFile, ...props }: FileInputButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <input
        ref={input}
        type="file"
        hidden
        accept={acceptFormats.join(",")}
        onChange={({ currentTarget }) => {
          const file = currentTarget.files?.[0];
          // The same file may be chosen again.
          currentTarget.value = "";
          if (file) onSelectFile(file);
        }}
      />
      <Button {...props} onClick={() => input.current!.click()} />
    </>
  );
}
