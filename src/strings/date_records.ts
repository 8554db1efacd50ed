/** How each language writes dates, a small script of its own for each. */
export const dateRecords = import.meta.glob<ILocale>("/node_modules/dayjs/esm/locale/*.js", {
  import: "default",
});
