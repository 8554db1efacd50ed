/*
 * Suggests quiz questions on a topic that a teacher types. The text is matched against the topics
 * of a fixed bank, and the reply carries the questions of the one found and the names of the
 * others.
 */
import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { rolesOf } from "../people/roles";

interface SuggestedQuestion {
  questionText: string;
  responseOptions: string[];
  correctResponse: string[];
}

/**
 * Sorting keeps the right answer from standing first each time: "Water" ends up third, after
 * "Music" and "Paint". correctResponse names it by its text, not by its place.
 */
const question = (questionText: string, right: string, ...wrong: string[]): SuggestedQuestion => ({
  questionText,
  responseOptions: [right, ...wrong].sort(),
  correctResponse: [right],
});

const BANK: Record<string, SuggestedQuestion[]> = {
  plants: [
    question("What does a seed need to begin to grow?", "Water", "Music", "Paint", "Wind"),
    question("Which part of a plant drinks?", "The root", "The flower", "The leaf"),
    question("What do leaves need to make food?", "Light", "Sand", "Salt"),
  ],
  numbers: [
    question("How many tens are in 40?", "4", "40", "14", "10"),
    question("Which number is even?", "18", "21", "7", "33"),
    question("What is half of 16?", "8", "6", "32", "4"),
  ],
  weather: [
    question("What falls from a cloud when it is very cold?", "Snow", "Leaves", "Dust"),
    question(
      "What do we measure with a thermometer?",
      "How warm it is",
      "How much it rains",
      "How late it is",
    ),
  ],
};

/** Questions to begin with, from a small bank. */
export function suggestQuestions({ db, parameters, session }: ApiRequest<PersonSession>) {
  allow(rolesOf(db, session.personId).includes("teacher"));
  const topic = parameters.text("topic").trim();
  // The last "s" is dropped, so "My plant" finds "plants". The bank's keys must be in lower case,
  // and its order decides when a text names two topics: "Weather and plants" gives plants.
  const known = Object.keys(BANK).find((name) => topic.toLowerCase().includes(name.replace(/s$/, "")));
  return {
    chitchat: known
      ? `Here are some questions about ${known}.`
      : `There are no questions about “${topic}” yet.`,
    questions: known ? BANK[known]! : [],
    topicSuggestions: Object.keys(BANK).filter((name) => name !== known),
  };
}
