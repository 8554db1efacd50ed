import type { ActivityCollection } from "../../core/records/activity";

/** What a collection or an author says to those who look for activities, while it is being written. */
export interface PublicWords {
  name: string;
  description: string;
  theme?: ActivityCollection["theme"];
}

/** False until what is stored has come. */
export function isChanged(words: PublicWords, stored: Partial<PublicWords> | undefined): boolean {
  return (
    stored !== undefined &&
    (words.name !== stored.name ||
      words.description !== (stored.description ?? "") ||
      words.theme?.theme_id !== stored.theme?.theme_id)
  );
}
