/** The tag of a text whose language nobody can tell. It is foreign to every reader, so all are offered a translation. */
export const UNDETERMINED = "und";
