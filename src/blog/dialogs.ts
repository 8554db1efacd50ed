import { dialog } from "../design/dialogs/open_dialog";

export const openPost = dialog(() => import("./post/post_dialog"), { name: "blogPost", fullScreen: true });
