import { dialog } from "../design/dialogs/open_dialog";

const small = { maxWidth: "xs", fullWidth: true } as const;

export const openPost = dialog(() => import("./post/post_dialog"), { name: "blogPost", fullScreen: true });

export const openSignIn = dialog(() => import("./frame/sign_in_dialog"), { name: "blogSignIn", ...small });

export const openQrCode = dialog(() => import("./frame/qr_code_dialog"), { name: "blogQrCode", ...small });
