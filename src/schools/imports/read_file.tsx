/*
 * Turns a chosen CSV file into rows of cells and tells the person itself when that fails, so a
 * caller only has to stop on undefined.
 */
import { importRows } from "../../core/shared/csv/import_table";
import { CsvError, decodeCsv, UnreadableFile } from "../../core/shared/csv/read_csv";
import { tell } from "../../design/dialogs/ask";
import { SupportLink } from "../people/support_link";

/** All rows of a file. Nothing when it can't be read, which has been told then. */
export async function readImportFile(file: File): Promise<string[][] | undefined> {
  try {
    // Spreading draws out all rows inside the try, so a fault in a late row also ends in the
    // catch.
    return [...importRows(decodeCsv(new Uint8Array(await file.arrayBuffer())))];
  } catch (error) {
    // Only these two kinds of error add their own words. Any other gets just the general message.
    await tell({
      message: (
        <>
          Sorry, there was an error reading the file. Please confirm that it is a CSV file, or contact{" "}
          <SupportLink /> for assistance.
          {error instanceof CsvError && <p>{error.message.replace("Illegal", "Remove")}</p>}
          {error instanceof UnreadableFile && <p>{error.message}</p>}
        </>
      ),
    });
    return undefined;
  }
}
