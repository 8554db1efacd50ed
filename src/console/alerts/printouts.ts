import { dialog, type DialogOptions } from "../../design/dialogs/open_dialog";
import styles from "./printouts.module.css";

const look: DialogOptions = {
  name: "printout",
  maxWidth: false,
  fullWidth: false,
  paperClassName: styles.paper,
};

/** Has a PDF made of a post or an activity. */
export const openPdf = dialog(() => import("./print_dialog"), look);

/** The code that leads to a post. */
export const openQrCode = dialog(() => import("./qr_code_dialog"), look);
