/*
 * Each dialog's code is imported on demand, so pages that can open one don't load it up front.
 */
import { dialog } from "../design/dialogs/open_dialog";

export const openPost = dialog(() => import("./post/post_dialog"), { name: "blogPost", fullScreen: true });

export const openSignIn = dialog(() => import("./frame/sign_in_dialog"), {
  name: "blogSignIn",
  maxWidth: "xs",
});

export const openQrCode = dialog(() => import("./frame/qr_code_dialog"), {
  name: "blogQrCode",
  maxWidth: "xs",
});
