import { tooMuch } from "./errors";

/** Many short ones take far longer to read than their bytes. */
const MOST_FIELDS = 50_000;

const [AND, EQUALS, PERCENT, PLUS, SPACE] = Buffer.from("&=%+ ");
/** By the codes of their signs. */
const HEX_DIGITS = Array.from({ length: 256 }, (_, code) => parseInt(String.fromCharCode(code), 16));

/**
 * The fields of a form, whose bytes are used up. URLSearchParams reads the same ten times more slowly: a photo as text would
 * hold everybody up.
 */
export function readFormText(bytes: Buffer): [name: string, value: string][] {
  const fields: [string, string][] = [];
  // What is decoded takes the place of what was read. A field goes from start to end, its value from the sign on.
  let [start, end, sign] = [0, 0, -1];
  for (let place = 0; place <= bytes.length; place++) {
    const byte = bytes[place];
    if (byte === AND || byte === undefined) {
      if (end > start || sign >= 0) {
        const value = sign < 0 ? "" : bytes.toString("utf8", sign, end);
        fields.push([bytes.toString("utf8", start, sign < 0 ? end : sign), value]);
        if (fields.length > MOST_FIELDS) throw tooMuch();
      }
      [start, sign] = [end, -1];
    } else if (byte === EQUALS && sign < 0) {
      sign = end;
    } else if (byte === PERCENT) {
      const code = HEX_DIGITS[bytes[place + 1]!]! * 16 + HEX_DIGITS[bytes[place + 2]!]!;
      // Otherwise it stands for itself.
      if (code >= 0) place += 2;
      bytes[end++] = code >= 0 ? code : byte;
    } else {
      bytes[end++] = byte === PLUS ? SPACE! : byte;
    }
  }
  return fields;
}
