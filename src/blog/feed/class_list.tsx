/*
 * Draws the list by which a reader narrows the feed to one student, led by a row for all posts.
 * The reply to the request for students becomes the rows, and a row finds out whether it is the
 * current one by comparing its id with the route. Clicking a name just changes the route; the
 * highlight, the folder name and the folder button follow from that. The dashboard has to be
 * loaded before this is drawn, since its blog is read without a check.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState, type ReactNode } from "react";
import { Show } from "../../console/elements/show";
import { get } from "../../core/api/request";
import type { BlogStudentsReply } from "../../core/records/blog";
import { useLoaded } from "../../core/store/use_loaded";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { ListItemText } from "../../design/core/list";
import here from "../../design/core/here.module.css";
import { joinClasses } from "../../design/core/join_classes";
import { Account } from "../../design/icons/account";
import { Blog as BlogIcon } from "../../design/icons/blog";
import { Folder } from "../../design/icons/folder";
import { useText } from "../../strings";
import { useBlog } from "../blog";
import { pathOf } from "./blog_filter";
import styles from "./class_list.module.css";
import { FolderPicker } from "./folder_picker";

/** All posts, or those of one student. */
export const ClassList = observer(function ClassList() {
  const { dashboard } = useBlog();
  const blog_id = dashboard!.blog.id;
  const students = useLoaded<BlogStudentsReply>(() =>
    get("/api/class/blog/public/students_filter", { blog_id }),
  );
  return <Show loaded={students}>{(reply) => <Rows {...reply} />}</Show>;
});

const Rows = observer(function Rows({ students, item_count }: BlogStudentsReply) {
  const { dashboard, route } = useBlog();
  const { student_id } = route.params;
  // With student names switched off, whatever students the reply holds are dropped here, and the
  // row for all posts stands alone.
  const shown = dashboard!.blog.show_student_names ? students.objects : [];
  const list = useRef<HTMLUListElement>(null);
  // Runs after the first drawing and again when the student in the route changes. It finds the row
  // by the attribute that Row sets on the current choice, so the two must stay in step. A row
  // already in view isn't moved.
  useEffect(() => {
    list.current?.querySelector("[aria-current]")?.scrollIntoView({ behavior: "smooth", block: "nearest" });
  }, [student_id]);
  return (
    <ul ref={list} className={styles.rows}>
      <Row name="Blog Feed" count={item_count} placeholder={<BlogIcon />} />
      {shown.map(({ id, name, count, profile_photo_url }) => (
        <Row
          key={id}
          id={id}
          name={name}
          count={count}
          picture={profile_photo_url}
          placeholder={<Account />}
        />
      ))}
    </ul>
  );
});

interface RowProps {
  /** Of a student; without it the row stands for everybody. */
  id?: string;
  name: string;
  count: number;
  picture?: string;
  placeholder: ReactNode;
}

const Row = observer(function Row({ id, name, count, picture, placeholder }: RowProps) {
  const t = useText();
  const { dashboard, folder, route, router } = useBlog();
  // The pressed folder button. It is both the picker's anchor and the sign that the picker is
  // open.
  const [button, setButton] = useState<Element | null>(null);
  // The row for everybody has no id, so it is current when the route names no student: both sides
  // are undefined. An empty string in the route would match no such row.
  const isCurrent = route.params.student_id === id;
  return (
    <li className={joinClasses(styles.row, isCurrent && here.row)}>
      <ButtonBase
        aria-current={isCurrent || undefined}
        className={styles.choice}
        onClick={() => router.goTo(pathOf(id))}
      >
        <Avatar src={picture} size={40} imageOnly>
          {placeholder}
        </Avatar>
        <ListItemText
          primary={name}
          secondary={isCurrent && folder ? folder.name : t("common:itemWithCount", { count })}
          noWrap
        />
      </ButtonBase>
      {isCurrent && dashboard!.blog.show_folders && (
        <IconButton
          aria-label="Select Folder"
          aria-haspopup="dialog"
          className={styles.folders}
          onClick={({ currentTarget }) => setButton(currentTarget)}
        >
          <Folder size={22} />
        </IconButton>
      )}
      {button && <FolderPicker studentId={id} anchor={button} onClose={() => setButton(null)} />}
    </li>
  );
});
