import { observer } from "mobx-react-lite";
import { CreativeToolsWindow } from "../../creative_tools";
import { CreateItem } from "./create_item";
import { EditItem } from "./edit_item";
import type { PostMaker } from "./post_maker";
import { Waiting } from "./waiting";

/** All steps of a post that is being made or changed. */
export const PostScreen = observer(function PostScreen({ maker }: { maker: PostMaker }) {
  const { host, openings } = maker.editor;
  if (!host) return maker.isCreating ? <CreateItem maker={maker} /> : <EditItem maker={maker} />;
  return (
    <>
      <Waiting />
      <CreativeToolsWindow key={openings} {...host} />
    </>
  );
});
