import { tell } from "../../design/dialogs/ask";

/** For a chosen file that can't be read or used. */
export async function alertFileFailed(): Promise<void> {
  await tell({
    title: { i18nKey: "fileUpload:fileUnexpectedError.title" },
    message: { i18nKey: "fileUpload:fileUnexpectedError.message" },
    isOverWork: true,
  });
}
