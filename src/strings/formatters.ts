export interface FormatOptions {
  format?: string;
  style?: "long" | "narrow";
  otherWord?: string;
  max?: number;
}

export type Formatter = (value: never, options: FormatOptions) => string;

/** What texts may name after "#", as in "{{names # list}}". Those of dates follow with the texts that need them. */
export const formatters = {
  list: (items: readonly string[], { style }) => joined(items, style),

  /** Long lists end in "… and 3 others"; that last item counts towards `max`. */
  truncatedList: (items: readonly string[], { otherWord, max = 4, style }) =>
    joined(
      items.length <= max ? items : [...items.slice(0, max - 1), `${items.length - max + 1} ${otherWord}`],
      style,
    ),
} satisfies Record<string, Formatter>;

/** As English lists things. `Intl.ListFormat` takes a browser a tenth of a second at first, and each post lists its people. */
function joined(items: readonly string[], style: "long" | "narrow" = "long"): string {
  if (style === "narrow") return items.join(", ");
  if (items.length < 3) return items.join(" and ");
  return `${items.slice(0, -1).join(", ")}, and ${items.at(-1)}`;
}
