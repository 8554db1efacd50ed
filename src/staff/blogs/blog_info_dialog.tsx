/*
 * Shows what is known of one blog, with the list of its followers. The details are drawn at once
 * from the record the opener hands in, while the followers are fetched by the blog's id and fill
 * their own row when they arrive. So a slow or failed request leaves the other rows readable.
 */
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { get } from "../../core/api/request";
import type { BlogFollowers, StaffBlog } from "../../core/records/staff_blogs";
import { useLoaded } from "../../core/store/use_loaded";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import { Info, InfoList } from "../frame/info_list";
import styles from "./blog_info_dialog.module.css";

interface BlogInfoDialogProps {
  blog: StaffBlog;
}

export default function BlogInfoDialog({ blog }: BlogInfoDialogProps) {
  const followers = useLoaded(() =>
    get<BlogFollowers>("/api/admin/tool/lookup_blog_followers", { blog_id: blog.id }),
  );
  // The banner is drawn only for a blog that has an image. Followers are themselves blogs, listed
  // under `blogs.objects`, and an empty list reads "None". Their names take their direction from
  // their own text, so right-to-left names read properly among the others.
  return (
    <>
      <ModalHeader title="Blog Info" />
      <DialogContent>
        {blog.header_image_url && <img className={styles.banner} src={blog.header_image_url} alt="" />}
        <InfoList>
          <Info title="Blog ID">{blog.id}</Info>
          <Info title="Blog URL">
            <Link href={blog.url} target="_blank">
              {blog.url}
            </Link>
          </Info>
          <Info title="Blog Name">{blog.name}</Info>
          <Info title="Blog Description">{blog.description}</Info>
          <Info title="Blog Followers">
            <Show loaded={followers} isEmpty={({ blogs }) => !blogs.objects.length} empty="None">
              {({ blogs }) => (
                <ul className={styles.followers}>
                  {blogs.objects.map(({ id, name, url }) => (
                    <li key={id}>
                      <Link href={url} target="_blank">
                        <span dir="auto">{name}</span>
                      </Link>
                    </li>
                  ))}
                </ul>
              )}
            </Show>
          </Info>
        </InfoList>
      </DialogContent>
    </>
  );
}
