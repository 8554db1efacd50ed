import { useState, type DragEvent, type ReactNode } from "react";
import { joinClasses } from "../../design/core/join_classes";
import styles from "./drop_region.module.css";

interface DropRegionProps {
  onFiles: (files: File[]) => void;
  className?: string;
  children: ReactNode;
}

/** Takes files that are dragged onto it. Offer a button for the same inside. */
export function DropRegion({ onFiles, className, children }: DropRegionProps) {
  const [isOver, setOver] = useState(false);
  const follow = (event: DragEvent) => {
    if (!event.dataTransfer.types.includes("Files")) return;
    // Else the browser opens the file in place of the page.
    event.preventDefault();
    setOver(true);
  };
  return (
    <div
      className={joinClasses(styles.region, isOver && styles.over, className)}
      onDragEnter={follow}
      onDragOver={follow}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget as Node | null)) setOver(false);
      }}
      onDrop={(event) => {
        setOver(false);
        if (!event.dataTransfer.files.length) return;
        event.preventDefault();
        onFiles([...event.dataTransfer.files]);
      }}
    >
      {children}
    </div>
  );
}
