import { useEffect, useEffectEvent, useState } from "react";
import type { ItemRecord } from "../../core/records/item";
import { sendPost } from "../upload/send_post";
import type { PostAttributes } from "./post_attributes";
import { PostMaker } from "./post_maker";
import { PostScreen } from "./post_screen";

interface ItemAttachmentFlowProps extends Omit<
  PostAttributes,
  "closeScreenFn" | "uploadItemFn" | "arrivedFn"
> {
  onCancelFn: () => void;
  uploadSuccessFn: (result: { response: ItemRecord }) => void;
}

/** A post that is made, or changed, within another screen, which attaches it to something of its own. */
export default function ItemAttachmentFlow({
  onCancelFn,
  uploadSuccessFn,
  ...attributes
}: ItemAttachmentFlowProps) {
  const cancel = useEffectEvent(onCancelFn);
  const tell = useEffectEvent(uploadSuccessFn);
  const [maker] = useState(
    () =>
      new PostMaker({
        createFlowType: "create:item-attachment-flow",
        creativeFlowType: "edit:item-attachment-flow",
        ...attributes,
        closeScreenFn: () => cancel(),
        uploadItemFn: (upload) => sendPost(upload, "Uploading..."),
        arrivedFn: (response) => tell({ response }),
      }),
  );
  useEffect(() => {
    maker.start();
    return () => maker.dispose();
  }, [maker]);
  return <PostScreen maker={maker} />;
}
