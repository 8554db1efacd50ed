/** "Weather 2" stands before "Weather 10". */
export const compareNames = new Intl.Collator(undefined, { numeric: true }).compare;
