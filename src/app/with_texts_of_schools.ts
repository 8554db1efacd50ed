import { loadTextsOfSchools } from "../strings";

/** Screens of schools and messages, with their words: without these they would grow line by line, or miss names. */
export async function withTextsOfSchools<Screens>(screens: Promise<Screens>): Promise<Screens> {
  const [arrived] = await Promise.all([screens, loadTextsOfSchools().catch(() => {})]);
  return arrived;
}
