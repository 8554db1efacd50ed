import { Dialogs } from "../../design/dialogs/dialogs";

/** For a chosen file that can't be read or used. */
export async function alertFileFailed(): Promise<void> {
  await Dialogs.error(
    { i18nKey: "fileUpload:fileUnexpectedError.title" },
    { i18nKey: "fileUpload:fileUnexpectedError.message" },
  );
}
