/*
 * Lets staff add words to one of two blocklists or remove a word from it. NameBlocklist and
 * MessageBlocklist differ only in the list ID and the explanation they hand to Blocklist, which
 * holds both forms and sends their requests. Adding takes many words and removing takes one, so
 * each form has its own text, but they share one busy state.
 */
import { useState, type ReactNode } from "react";
import { post } from "../../../core/api/request";
import type { AddedWords, RemovedWord } from "../../../core/records/staff_content";
import { tell } from "../../../design/dialogs/ask";
import { TextBox, ToolForm, useWait } from "../../frame/tool_form";
import styles from "./content.module.css";

const ADDRESS = "/api/admin/tool/update_bad_words";

interface BlocklistProps {
  /**
   * Goes to the service as it stands, and its first part is also shown to the user.
   */
  listId: "default_bad_words" | "gc_bad_words";
  /** Says what the list is for. */
  children: ReactNode;
}

function Blocklist({ listId, children }: BlocklistProps) {
  const [words, setWords] = useState("");
  const [word, setWord] = useState("");
  // Shared by both forms, so while one request runs the other form is marked busy too.
  const { isBusy, wait } = useWait();
  // Takes what stands before the first underscore: "default_bad_words" gives "default blocklist".
  const list = `${listId.split("_")[0]} blocklist`;

  const add = async () => {
    // Counts characters, not words: a single letter is refused as well as an empty box.
    if (words.length < 2) return tell({ message: "Please enter at least one word." });
    // The service gets one text with ":::" between the lines, so "foo" and "bar" on two lines
    // become "foo:::bar".
    const params = { bad_words: words.split("\n").join(":::"), bad_words_list_id: listId };
    const reply = await wait(post<AddedWords>(`${ADDRESS}/add`, params));
    if (!reply) return;
    // The count comes from the reply, not from the lines typed.
    const count = reply.new_bad_words_count;
    await tell({ message: `${count} new ${count === 1 ? "word" : "words"} added to the ${list}.` });
  };

  const remove = async () => {
    if (!word) return tell({ message: "Please enter a word." });
    const reply = await wait(
      post<RemovedWord>(`${ADDRESS}/remove`, { bad_word: word, bad_words_list_id: listId }),
    );
    if (!reply) return;
    // A word that wasn't on the list is an ordinary reply, told in other words, and not a failure.
    await tell({
      message: reply.was_removed ? `${word} removed from the ${list}.` : `${word} not found in the ${list}`,
    });
  };

  return (
    <>
      {children}
      <ToolForm button="Add Words to Blocklist" run={add} isBusy={isBusy}>
        <TextBox isList label="Bad words (one per line)" value={words} onChange={setWords} />
      </ToolForm>
      <ToolForm button="Remove Word from Blocklist" color="error" run={remove} isBusy={isBusy}>
        <TextBox label="Bad word to remove" value={word} onChange={setWord} />
      </ToolForm>
    </>
  );
}

export function NameBlocklist() {
  return (
    <Blocklist listId="default_bad_words">
      <p>The bad word list is used to determine if a word or phrase is class appropriate.</p>
      <p>
        The bad word will be added to our exact match blocklist. Please add its variations too, such as its
        plural and the domains that are called like it.
      </p>
      <p>Since April 2020 the list is consulted when entering:</p>
      <ul className={styles.places}>
        <li>1. Creative tools links</li>
        <li>2. Org names</li>
        <li>3. Blog names</li>
        <li>4. Class codes</li>
      </ul>
    </Blocklist>
  );
}

export function MessageBlocklist() {
  return (
    <Blocklist listId="gc_bad_words">
      <p>
        The Messaging bad word list is used to determine if a word or phrase is class appropriate within
        messaging.
      </p>
      <p>Since October 2022 the list is consulted for:</p>
      <ul className={styles.places}>
        <li>1. Message content within messaging</li>
      </ul>
    </Blocklist>
  );
}
