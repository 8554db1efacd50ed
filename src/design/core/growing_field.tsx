import { useImperativeHandle, useLayoutEffect, useRef, type ComponentProps } from "react";
import { joinClasses } from "./join_classes";
import styles from "./growing_field.module.css";

/** For several lines: as high as its text, within the limits that its style sets. */
export function GrowingField({ ref, className, ...props }: ComponentProps<"textarea">) {
  const own = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => own.current!);
  useLayoutEffect(() => fitToText(own.current!));
  useLayoutEffect(() => {
    const field = own.current!;
    if (growsItself(field)) return;
    const fit = () => fitToText(field);
    // In a narrower window the same text takes more lines.
    const width = new ResizeObserver(fit);
    width.observe(field);
    field.addEventListener("input", fit);
    return () => {
      width.disconnect();
      field.removeEventListener("input", fit);
    };
  }, []);
  return <textarea ref={own} {...props} className={joinClasses(styles.field, className)} />;
}

/** Safari doesn't know how, and others learned it late. */
const growsItself = ({ style }: HTMLTextAreaElement) => "fieldSizing" in style;

function fitToText(field: HTMLTextAreaElement): void {
  if (growsItself(field)) return;
  const { style, offsetHeight, clientHeight } = field;
  // Only without a height does it tell how high its text is. The margin keeps the page from scrolling meanwhile.
  style.height = "0";
  style.marginBottom = `${offsetHeight}px`;
  const height = field.scrollHeight + offsetHeight - clientHeight;
  style.marginBottom = "";
  style.height = `${height}px`;
}
