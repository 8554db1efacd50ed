/*
 * Shows an autosaved draft and asks whether to go on with it or delete it. `DraftAlert` picks the
 * preview by the record's type: `Slides` for a canvas, linkified text otherwise, and below either
 * of them `LostObjects` counts what was not saved. The answer leaves only through `dialog.close`,
 * as "restore" or "discard"; nothing here touches the stored record itself, so whoever opened the
 * dialog has to act on the result.
 */
import { useState, type ReactNode } from "react";
import { IconButton } from "../../design/core/icon_button";
import { Delete } from "../../design/icons/delete";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { Linkify } from "../../design/text/linkify";
import type { OpenDialog } from "../dialogs/dialog_list";
import { features } from "../features";
import { AlertBox } from "./alert_box";
import styles from "./alerts.module.css";

interface UnsavedObject {
  /** Its MIME type. */
  type: string;
}

interface CanvasDraft {
  pageData: { id: string; fabricData: object }[];
  currentPageId?: string;
  questions?: object;
  questionResponses?: object;
  unSavedObjects?: UnsavedObject[];
}

/** What the journal keeps of a post that somebody is working on. */
export type AutosaveRecord = {
  /** Milliseconds since 1970. */
  timestamp: number;
} & (
  | { type: "canvas"; data: CanvasDraft }
  | { type: "text"; data: { text: string; unSavedObjects?: UnsavedObject[] } }
);

/** Draws a saved page of a post into the given box. */
export interface CanvasPreviewProps {
  fabricData: object;
  questions?: object;
  questionResponses?: object;
  dimensions: { width: number; height: number };
}

interface DraftAlertProps {
  dialog: OpenDialog<"restore" | "discard">;
  title: ReactNode;
  message: ReactNode;
  record: AutosaveRecord;
}

/**
 * The title appears only together with a message; a title alone is dropped.
 */
export default function DraftAlert({ dialog, title, message, record }: DraftAlertProps) {
  return (
    <AlertBox
      title={message && title}
      buttons={[
        {
          status: "DANGER",
          testId: ":discard-autosave-button",
          startIcon: <Delete size={20} />,
          children: "Delete",
          onClick: () => dialog.close("discard"),
        },
        {
          status: "NEUTRAL",
          testId: ":restore-autosave-button",
          autoFocus: true,
          children: "Edit",
          onClick: () => dialog.close("restore"),
        },
      ]}
    >
      {message && <p>{message}</p>}
      {record.type === "canvas" ? (
        <Slides draft={record.data} timestamp={record.timestamp} />
      ) : (
        <div className={styles.note}>
          <Linkify>{record.data.text}</Linkify>
        </div>
      )}
      <LostObjects objects={record.data.unSavedObjects ?? []} />
    </AlertBox>
  );
}

/**
 * Half an hour, in the milliseconds of `timestamp`.
 */
const FRESH_MS = 30 * 60 * 1000;
const SLIDE = { width: 450, height: 300 };

/** Whoever comes back soon sees the page where they stopped. */
function findFirstSlide({ pageData, currentPageId }: CanvasDraft, timestamp: number): number {
  // A draft saved 45 minutes ago opens at its first page, one saved 10 minutes ago at
  // `currentPageId`.
  if (Date.now() - timestamp > FRESH_MS) return 0;
  // `findIndex` gives -1 when `currentPageId` is missing or its page is gone; that becomes 0, the
  // first page.
  return Math.max(
    0,
    pageData.findIndex(({ id }) => id === currentPageId),
  );
}

function Slides({ draft, timestamp }: { draft: CanvasDraft; timestamp: number }) {
  // The function form works out the start once, when the component mounts. Later renders keep the
  // page the person has turned to, even after the half hour has run out.
  const [index, setIndex] = useState(() => findFirstSlide(draft, timestamp));
  const { pageData, questions, questionResponses } = draft;
  const count = pageData.length;
  // Undefined when the draft has no pages; the box then stays empty.
  const page = pageData[index];
  // Adding `count` keeps the sum from going below zero, since `%` would keep the minus sign: with
  // 3 pages, back from the first is (0 - 1 + 3) % 3 = 2, the last. The pager shows only with more
  // than one page, so nothing is divided by zero.
  const turn = (step: number) => setIndex((index + step + count) % count);
  return (
    <>
      <div className={styles.slide}>
        {page && (
          <features.CanvasPreview
            key={page.id}
            fabricData={page.fabricData}
            questions={questions}
            questionResponses={questionResponses}
            dimensions={SLIDE}
          />
        )}
      </div>
      {count > 1 && (
        <div className={styles.pager}>
          <IconButton aria-label="Previous Page" onClick={() => turn(-1)}>
            <Left />
          </IconButton>
          <output aria-label={`Page ${index + 1} of ${count}`}>{`${index + 1} / ${count}`}</output>
          <IconButton aria-label="Next Page" onClick={() => turn(1)}>
            <Right />
          </IconButton>
        </div>
      )}
    </>
  );
}

const KINDS = [
  ["image", "image"],
  ["audio", "audio caption"],
  ["video", "video"],
] as const;

function LostObjects({ objects }: { objects: UnsavedObject[] }) {
  // Matches the start of the MIME type, so "image/png" counts as an image. Two pictures and one
  // video give "2 images" and "1 video"; a kind with none gives an empty array, which `flatMap`
  // drops.
  const lines = KINDS.flatMap(([type, name]) => {
    const count = objects.filter((object) => object.type.startsWith(type)).length;
    return count ? `${count} ${name}${count > 1 ? "s" : ""}` : [];
  });
  // Objects of other kinds, such as "application/pdf", produce no line, so on their own they don't
  // bring up the heading.
  if (!lines.length) return null;
  return (
    <div className={styles.lost}>
      <h3>Some items on this drawing could not be recovered</h3>
      {lines.map((line) => (
        <p key={line}>{line}</p>
      ))}
    </div>
  );
}
