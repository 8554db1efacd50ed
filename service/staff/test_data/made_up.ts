/*
 * Invents students' answers: a picture with a matching sentence, a random score and a random
 * moment. `answerMaker` is called once for a class and returns a function that writes one answer
 * per call. The map of pictures lives between those calls, so they have to go through the same
 * function to share files.
 */
import { randomInt } from "node:crypto";
import { APPROVAL_STATUS } from "../../../src/core/records/enums";
import type { TestAnswerStatus } from "../../../src/core/records/test_data";
import { newId } from "../../ids";
import { keepDemoFile } from "../../journal/demo";
import { addDemoAnswer } from "../../journal/demo/answers";
import type { Service } from "../../service";

type Answered = Exclude<TestAnswerStatus, "none">;

/**
 * The `Record` type demands an entry for each status but `none`, so a new status does not compile
 * until it is mapped here.
 */
export const APPROVAL: Record<Answered, APPROVAL_STATUS> = {
  draft: APPROVAL_STATUS.DRAFT,
  unapproved: APPROVAL_STATUS.TO_BE_REVIEWED,
  approved: APPROVAL_STATUS.APPROVED,
};

const WORK: readonly [picture: string, text: string][] = [
  ["beanInJar.jpg", "It grows towards the window!"],
  ["sea.jpg", "The big one is the mother."],
  ["kite.jpg", "I ran until it flew."],
  ["snails.jpg", "The slow one won."],
  ["weather.jpg", "I looked out every morning."],
  ["redLeaf.jpg", "I found it on the way to school."],
  ["fullMoon.jpg", "I stayed up to see it."],
];

/**
 * `values` must not be empty, as `randomInt(0)` throws.
 */
export const oneOf = <Value>(values: readonly Value[]): Value => values[randomInt(values.length)]!;

interface MadeUpAnswer {
  prompt_id: string;
  person_id: string;
  status: Answered;
  folders: readonly string[];
  skills: readonly string[];
  /** Between these two the student has made it. */
  from: number;
  until: number;
}

/** Makes answers for one class. However many there are, they share a few pictures. */
export function answerMaker(service: Service, class_id: string): (answer: MadeUpAnswer) => void {
  const pictures = new Map<string, string>();
  return ({ status, from, until, ...answer }) => {
    const [file, text] = oneOf(WORK);
    // A picture is stored when it is first drawn and reused afterwards, so one maker keeps at most
    // one file for each entry of `WORK`.
    const picture = pictures.get(file) ?? keepDemoFile(service, class_id, file);
    pictures.set(file, picture);
    // `randomInt` leaves out its upper bound, so scores run from 1 to 4. If `until` lies before
    // `from`, the span counts as 0 and the answer is dated `from`.
    addDemoAnswer(service, {
      ...answer,
      class_id,
      item_id: newId("item"),
      picture,
      text,
      approval_status: APPROVAL[status],
      score: randomInt(1, 5),
      create_date: from + Math.random() * Math.max(until - from, 0),
    });
  };
}
