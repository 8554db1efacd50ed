/*
 * Shows a post's text with its web addresses as links, and below it a player for its audio; either
 * part is left out when there is nothing to show. Long text starts cut off, and a press on it or
 * on its dots brings the rest. The only state is whether the whole text is shown, and it lasts as
 * long as the text stays the same.
 */
import { useState } from "react";
import { ItemType } from "../../core/records/enums";
import type { ItemRecord } from "../../core/records/item";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { Linkify } from "../../design/text/linkify";
import { trustedMediaUrl } from "../players/media_url";
import styles from "./item_media.module.css";

type CaptionedItem = Pick<
  ItemRecord,
  "item_id" | "text" | "primary_item_type" | "audio_file_url" | "audio_ogg_file_url"
>;

interface ItemAudioCaptionProps {
  /** With `notClickable` the words don't look as if one could press them. */
  item: CaptionedItem & { notClickable?: boolean };
}

const LONGEST_CAPTION = 500;

/** What people wrote and said about a post. */
export function ItemAudioCaption({ item }: ItemAudioCaptionProps) {
  const text = item.primary_item_type === ItemType.TEXT ? "" : (item.text ?? "");
  return (
    <>
      {text && <Words key={text} text={text} isPressable={!item.notClickable} />}
      <Voice item={item} />
    </>
  );
}

function Words({ text, isPressable }: { text: string; isPressable: boolean }) {
  // 500 characters are shown whole at once; with 501 the last one waits for a press.
  const [isWhole, setWhole] = useState(text.length <= LONGEST_CAPTION);
  if (isWhole) return <WordsWithLinks>{text}</WordsWithLinks>;
  // A press on the dots also bubbles up to the div and calls this twice, which changes nothing
  // more.
  const showAll = () => setWhole(true);
  return (
    // eslint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events -- the keyboard has the dots
    <div className={joinClasses(isPressable && styles.pressable)} onClick={showAll}>
      <WordsWithLinks>{text.slice(0, LONGEST_CAPTION)}</WordsWithLinks>
      <ButtonBase aria-label="Show all" onClick={showAll}>
        ...
      </ButtonBase>
    </div>
  );
}

const isWebAddress = (address: string) => !/^[^/]+@/.test(address);

function WordsWithLinks({ children }: { children: string }) {
  return (
    <span dir="auto" className={styles.words}>
      <Linkify validate={isWebAddress}>{children}</Linkify>
    </span>
  );
}

function Voice({ item }: { item: CaptionedItem }) {
  const mp3 = trustedMediaUrl(item.audio_file_url);
  const ogg = trustedMediaUrl(item.audio_ogg_file_url);
  // The MP3 decides: an Ogg file alone shows no player. Its address is also the key below, since
  // an audio element doesn't reload when merely its sources change.
  if (!mp3) return null;
  return (
    // eslint-disable-next-line jsx-a11y/media-has-caption -- nobody writes down what children say
    <audio key={mp3} id={`audio-${item.item_id}`} controls preload="metadata" className={styles.voice}>
      <source src={mp3} type="audio/mpeg" />
      {ogg && <source src={ogg} type="audio/ogg" />}
    </audio>
  );
}
