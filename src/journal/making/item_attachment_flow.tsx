import { useEffect, useEffectEvent, useState } from "react";
import type { ItemRecord } from "../../core/records/item";
import type { NextPlace } from "../../console/router/console_location";
import { router } from "../../console/router/console_router";
import { ask } from "../../design/dialogs/ask";
import { sendPost } from "../upload/send_post";
import { LOSE_CHANGES, type PostAttributes, type PostUpload } from "./post_attributes";
import { PostMaker } from "./post_maker";
import { PostScreen } from "./post_screen";

interface ItemAttachmentFlowProps extends Omit<
  PostAttributes,
  "closeScreenFn" | "uploadItemFn" | "arrivedFn"
> {
  onCancelFn: () => void;
  uploadSuccessFn: (result: { response: ItemRecord }) => void;
}

/** Whoever attached the stored one may still decide for it, so a change becomes a post of its own. */
function besideStored({ zipFile, params }: PostUpload): PostUpload {
  return { zipFile, params: { ...params, ...(params.type === "update_item" && { keep_both: true }) } };
}

/** A post that is made, or changed, within another screen, which attaches it to something of its own. */
export default function ItemAttachmentFlow({
  onCancelFn,
  uploadSuccessFn,
  ...attributes
}: ItemAttachmentFlowProps) {
  const cancel = useEffectEvent(onCancelFn);
  const tell = useEffectEvent(uploadSuccessFn);
  const [maker] = useState(() => {
    const made: PostMaker = new PostMaker({
      createFlowType: "create:item-attachment-flow",
      creativeFlowType: "edit:item-attachment-flow",
      ...attributes,
      closeScreenFn: (skipQuestion) => void close(skipQuestion),
      uploadItemFn: (upload) => sendPost(besideStored(upload), "Uploading..."),
      arrivedFn: (response) => tell({ response }),
    });
    const close = async (skipQuestion = false) => {
      if (!skipQuestion && made.hasUnsavedWork) {
        if (!(await ask({ message: LOSE_CHANGES }))) return;
        await made.keeper.end();
      }
      cancel();
    };
    return made;
  });
  useEffect(() => {
    maker.start();
    const closeFirst = ({ isBack }: NextPlace) => {
      // What would be lost is asked for already.
      if (!isBack || maker.hasUnsavedWork || maker.post.attributes.ignoreUnsavedChanges) return true;
      cancel();
      return false;
    };
    maker.post.onDispose(router.location.addLeaveGuard(closeFirst));
    return () => maker.post.dispose();
  }, [maker]);
  return <PostScreen maker={maker} />;
}
