/** Says which record a row is about. A row without one adds a record. */
export const KIVORA_ID = "Kivora ID";
/** Only a word here archives something: rows that are left out change nothing. */
export const ARCHIVED = "Archived";
