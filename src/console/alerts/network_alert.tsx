/*
 * Tells somebody which of the network ranges they entered can't be read, one to a line, and links
 * to an explanation of the expected format. The check itself belongs to the caller.
 */
import { tell } from "../../design/dialogs/ask";

const CIDR_EXPLANATION = "https://en.wikipedia.org/wiki/Classless_Inter-Domain_Routing#CIDR_notation";

/** `ranges` are the lines that describe no network. */
export function tellInvalidNetworks(ranges: readonly string[]): Promise<boolean> {
  const message = (
    <>
      <p>{`The following network range(s) are invalid:\n${ranges.join("\n")}`}</p>
      <p>
        Please make sure you are using the{" "}
        <a href={CIDR_EXPLANATION} target="_blank" rel="noopener noreferrer">
          CIDR format.
        </a>
      </p>
    </>
  );
  return tell({ message });
}
