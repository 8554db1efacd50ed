import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import type { CommentsReply } from "../../core/records/item";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { CommentForm, openVoiceComment, type Post } from "../../journal";
import { openSignIn } from "../dialogs";
import { visitor } from "../visitor";
import { AS_PERSON, AS_VISITOR, isNamed, newBlogComment, proveVisitor, signature } from "./blog_comment";
import { takeComments } from "./blog_posts";
import styles from "./comment_editor.module.css";

interface CommentEditorProps {
  item: Post;
  /** Otherwise somebody finds here what they had begun. */
  takesFocus: boolean;
  onClose: () => void;
}

/** For people with an account, and for others, who give their name. */
export default observer(function CommentEditor({ item, takesFocus, onClose }: CommentEditorProps) {
  const { user } = visitor;
  const draft = newBlogComment(item, user);
  const editor = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Some browsers show no more than the field with the focus, and the words come below that for the name.
    if (takesFocus) editor.current!.scrollIntoView({ block: "nearest" });
  }, [takesFocus]);
  useEffect(() => {
    const { comments } = visitor;
    const begun = comments.get(item.item_id);
    comments.set(item.item_id, draft);
    // Whoever has signed in goes on with the words.
    if (begun && begun !== draft) void draft.takeOver(begun);
  }, [draft, item]);
  const setName = (name: string) => (signature.name = name);
  /** Whoever comes next gives their own name. */
  const leave = () => {
    setName("");
    onClose();
  };
  const record = () => {
    if (!user && !isNamed()) return;
    const target = user
      ? { endpoint: AS_PERSON, item, userId: user.person_id }
      : { endpoint: AS_VISITOR, item, anonymousUserInfo: () => proveVisitor("blogAnonymousAudioComment") };
    openVoiceComment(target, (reply) => {
      takeComments(item, reply as CommentsReply);
      // Somebody may have begun to write meanwhile.
      if (!draft.isBegun) leave();
    });
  };

  return (
    <div ref={editor} className={styles.editor}>
      {!user && (
        <>
          <h3 className={styles.title}>Add a comment</h3>
          <TextField
            autoFocus={takesFocus}
            fullWidth
            required
            autoComplete="given-name"
            aria-label="First Name"
            placeholder="First Name"
            value={signature.name}
            onChange={({ target }) => setName(target.value)}
            onKeyDown={(event) => {
              if (event.key !== "Escape") return;
              // Else a dialog around it would close with the same press.
              event.preventDefault();
              draft.drop();
              leave();
            }}
          />
          <Link className={styles.signIn} onClick={() => openSignIn()}>
            Sign in to Kivora to like or comment
          </Link>
        </>
      )}
      <CommentForm
        key={user?.person_id}
        draft={draft}
        takesFocus={takesFocus && Boolean(user)}
        onClose={(isSent) => (isSent ? onClose() : leave())}
        onRecord={record}
      />
    </div>
  );
});
