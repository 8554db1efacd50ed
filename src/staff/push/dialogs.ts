import { dialog } from "../../design/dialogs/open_dialog";

const LARGE = { maxWidth: "md", fillsPhones: true } as const;

/** Has the service write down who gets a push. */
export const openAudience = dialog(() => import("./audience_dialog"), { name: "pushAudience", ...LARGE });

/** Sends the pushes of an audience by the id of its task. */
export const openSending = dialog(() => import("./sending_dialog"), { name: "pushSending", ...LARGE });
