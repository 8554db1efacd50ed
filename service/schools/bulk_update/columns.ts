/** Says which record a row is about. A row without one adds a record. */
export const KIVORA_ID = "Kivora ID";
/** Only a word here archives something: rows that are left out change nothing. */
export const ARCHIVED = "Archived";
/** For rows that may be about a record in the archive. */
export const HOW_TO_BRING_BACK = `If this is the same one, write the ${KIVORA_ID} in this row, and FALSE under "${ARCHIVED}".`;
