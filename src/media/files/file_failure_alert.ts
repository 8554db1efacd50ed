import { tell } from "../../design/dialogs/ask";

/** For a chosen file that can't be read or used. */
export async function alertFileFailed(): Promise<void> {
  await tell({
    title: { i18nKey: "fileUpload:fileUnexpectedError.title" },
    message: { i18nKey: "fileUpload:fileUnexpectedError.message" },
    isOverWork: true,
  });
}

/** For one whose bytes no browser can draw: another try wouldn't help. */
export async function alertPictureFailed(): Promise<void> {
  await tell({
    title: "This picture can't be opened",
    message: "The file may be damaged. Please choose another one, or save the picture as JPG or PNG first.",
    isOverWork: true,
  });
}
