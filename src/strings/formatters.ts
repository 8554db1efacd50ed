import { dayjs, formatDate } from "./dates";

interface FormatOptions {
  format?: string;
  style?: "long" | "narrow";
  otherWord?: string;
  max?: number;
}

type Formatter = (value: never, language: string | undefined, options: FormatOptions) => string;

/** The formatters that texts may name after "#", as in "{{date # dayjs(format: LL)}}". */
export const formatters = {
  dayjs: (value: Parameters<typeof formatDate>[0], _language, { format }) => formatDate(value, format),

  relative: (value: Parameters<typeof dayjs>[0]) => dayjs(value).fromNow(),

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
