import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { runInvisibleRecaptcha } from "../../accounts";
import { locationService } from "../../console/data/location_service";
import { post } from "../../core/api/request";
import type { CommentsReply } from "../../core/records/item";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import { CommentForm, openVoiceComment, resumeUnder, sendUnder, writeUnder, type Post } from "../../journal";
import { t } from "../../strings";
import { openSignIn } from "../dialogs";
import { visitor } from "../visitor";
import { takeComments } from "./blog_posts";
import styles from "./comment_editor.module.css";

const AS_PERSON = "/api/class/blog/public/add_comment";
const AS_VISITOR = "/api/class/blog/public/add_anonymous_comment";

interface CommentEditorProps {
  item: Post;
  visitorName: string;
  setVisitorName: (name: string) => void;
  onClose: () => void;
}

/** For people with an account, and for others, who give their name. */
export default observer(function CommentEditor({
  item,
  visitorName,
  setVisitorName,
  onClose,
}: CommentEditorProps) {
  const sending = useOneAtATime();
  const { user } = visitor;
  const text = item.newCommentText ?? "";
  const write = (newText: string) => writeUnder(item, "newCommentText", newText);
  useEffect(() => void resumeUnder(item, "newCommentText"), [item, user]);

  const send = async () => {
    const reply = await sending.run(async () => {
      const author = user
        ? { user_id: user.person_id }
        : await proveVisitor(visitorName, "blogAnonymousComment");
      if (!author) return undefined;
      const params = { item_id: item.item_id, comment_text: text, ...author };
      const request = post<CommentsReply>(user ? AS_PERSON : AS_VISITOR, params);
      return sendUnder(request, item, "newCommentText");
    });
    if (!reply) return;
    takeComments(item, reply);
    onClose();
  };
  const giveUp = () => {
    write("");
    setVisitorName("");
    onClose();
  };
  const record = () => {
    if (!user && !isNamed(visitorName)) return;
    const prove = () => proveVisitor(visitorName, "blogAnonymousAudioComment");
    const target = user
      ? { endpoint: AS_PERSON, item, userId: user.person_id }
      : { endpoint: AS_VISITOR, item, anonymousUserInfo: prove };
    openVoiceComment(target, (reply) => {
      takeComments(item, reply as CommentsReply);
      giveUp();
    });
  };

  return (
    <div className={styles.editor}>
      {!user && (
        <>
          <h3 className={styles.title}>Add a comment</h3>
          <TextField
            autoFocus
            fullWidth
            required
            autoComplete="given-name"
            aria-label="First Name"
            placeholder="First Name"
            value={visitorName}
            onChange={({ target }) => setVisitorName(target.value)}
            onKeyDown={(event) => {
              if (event.key !== "Escape") return;
              // Else a dialog around it would close with the same press.
              event.preventDefault();
              giveUp();
            }}
          />
          <Link className={styles.signIn} onClick={() => openSignIn()}>
            Sign in to Kivora to like or comment
          </Link>
        </>
      )}
      <CommentForm
        // Whoever has signed in goes on with the words.
        key={user?.person_id}
        photoUrl={user?.profile_photo_url}
        isVisitor={!user}
        text={text}
        onChangeText={write}
        canSubmit={Boolean(text.trim())}
        isBusy={sending.isBusy}
        onSubmit={() => void send()}
        onCancel={giveUp}
        onRecord={record}
      />
    </div>
  );
});

function isNamed(name: string): boolean {
  if (!name.trim()) {
    void tell({ message: "Please enter your name." });
    return false;
  }
  if (!locationService.isCountryAGoogleBlockedCountries()) return true;
  void tell({
    title: "Sign In Required",
    message: "Please sign into your Kivora Account or Create Account to post comments.",
  });
  return false;
}

/** The name, and the proof that a person has given it. Nothing when the visitor has been told what is missing. */
async function proveVisitor(name: string, context: string): Promise<object | undefined> {
  if (!isNamed(name)) return undefined;
  try {
    const g_recaptcha_response = await runInvisibleRecaptcha({ context });
    return { anonymous_author_name: name.trim(), g_recaptcha_response };
  } catch {
    void tell({
      title: t("signIn:recaptchaRequiredError.title"),
      message: t("signIn:recaptchaRequiredError.message"),
    });
    return undefined;
  }
}
