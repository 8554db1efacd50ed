/*
 * Lists the class's own blog, if it has one, ahead of the blogs connected to it, and leads to the
 * one that is clicked. The connected blogs are fetched for this dialog, while the id of the own
 * blog comes from the class data already held. The row whose id equals the blogId of the current
 * route is marked as selected.
 */
import { observer } from "mobx-react-lite";
import { FEED_TYPES } from "../../console/constants/states";
import { classDataManager } from "../../console/data/class_data_manager";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { getJournalPath } from "../../console/navigation/journal_path";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { get } from "../../core/api/request";
import type { ConnectedBlogs } from "../../core/records/classes";
import { useLoaded } from "../../core/store/use_loaded";
import { DialogContent } from "../../design/core/dialog";
import { List, ListItem, ListItemText } from "../../design/core/list";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** Leads from one blog of the class to the next. */
export default observer(function BlogSelector({ dialog, classId }: { dialog: OpenDialog; classId: string }) {
  const blogs = useLoaded(() =>
    get<ConnectedBlogs>("/api/class/connected_blogs/list", { class_id: classId }),
  );
  // The reply holds the connected blogs, so the own blog is put in front from here, and left out
  // without an id. The "No connected blogs." line looks at the reply alone and can therefore stand
  // above "Your Blog".
  const { blog_id } = classDataManager.get(classId);
  // Dismisses before navigating, so that the dialog doesn't stay over the blog just chosen.
  const open = (blogId: string) => {
    dialog.dismiss();
    navService.goToPath(getJournalPath({ classId, feedType: FEED_TYPES.blog, blogId }));
  };
  return (
    <>
      <ModalHeader title="Select Blog" />
      <DialogContent>
        <Show loaded={blogs}>
          {({ connected_blogs: { objects } }) => (
            <>
              {!objects.length && <p>No connected blogs.</p>}
              <List>
                {[...(blog_id ? [{ id: blog_id, name: "Your Blog" }] : []), ...objects].map(
                  ({ id, name }) => (
                    <ListItem
                      key={id}
                      selected={id === router.current?.params.blogId}
                      onClick={() => open(id)}
                    >
                      <ListItemText primary={name} />
                    </ListItem>
                  ),
                )}
              </List>
            </>
          )}
        </Show>
      </DialogContent>
    </>
  );
});
