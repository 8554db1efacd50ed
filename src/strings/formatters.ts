export interface FormatOptions {
  format?: string;
  style?: "long" | "narrow";
  otherWord?: string;
  max?: number;
}

export type Formatter = (value: never, language: string | undefined, options: FormatOptions) => string;

/** What texts may name after "#", as in "{{names # list}}". Those of dates follow with the texts that need them. */
export const formatters = {
  list: (items: readonly string[], language, { style }) => joined(items, language, style),

  /** Long lists end in "… and 3 others"; that last item counts towards `max`. */
  truncatedList: (items: readonly string[], language, { otherWord, max = 4, style }) =>
    joined(
      items.length <= max ? items : [...items.slice(0, max - 1), `${items.length - max + 1} ${otherWord}`],
      language,
      style,
    ),
} satisfies Record<string, Formatter>;

function joined(items: readonly string[], language: string | undefined, style: "long" | "narrow" = "long") {
  return new Intl.ListFormat(language, { style, type: "conjunction" }).format(items);
}
