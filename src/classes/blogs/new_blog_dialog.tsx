/*
 * Draws the pages for setting up a class blog: an introduction, name and address, settings, and
 * the finished blog. The fields write straight into the shared model, which decides when the
 * teacher may go on and sends the request after the settings page. A table at the end ties each
 * page name of the model to its title, body, buttons and way back.
 */
import { action } from "mobx";
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { LinkRow, SwitchRow } from "../../console/elements/settings_rows";
import { CheckButton } from "../../console/elements/square_buttons";
import { pagedDialog, Pictured, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { inNewTab } from "../../core/utils/open_url";
import { Button } from "../../design/core/button";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import styles from "./blogs.module.css";
import { NewBlog, type NewBlogPage } from "./new_blog";
import { SubdomainField } from "./subdomain_field";
import { WhoIsShown } from "./who_is_shown";

type Props = { model: NewBlog };

/**
 * Needs no observer, unlike the other pages: it reads nothing from the model that changes, just
 * the method that begins.
 */
function AboutBlog({ model }: Props) {
  return (
    <Pictured picture={IMAGE_PATHS.EMPTY_STATES.blog}>
      <p>Publish a selection of student work from Kivora Journals to a public website on the internet.</p>
      <ul className={styles.points}>
        <li>- Your blog will be public on the Internet</li>
        <li>- You can password protect your blog</li>
        <li>- All posts published to the blog are approved by you first</li>
        <li>- Connect your blog with other class blogs to collaborate</li>
      </ul>
      <Button variant="contained" size="large" onClick={model.begin}>
        Set Up Public Blog
      </Button>
      <a href={HELP_CENTER_URLS.setupBlog} target="_blank" rel="noopener noreferrer">
        Learn More
      </a>
    </Pictured>
  );
}

/**
 * Typing changes the model and nothing else; the blog isn't created from here. The address field
 * gets the model's own check, the same one whose progress and fault canGoOn reads, so a taken or
 * unfinished address holds back the Next button.
 */
const BlogInfo = observer(function BlogInfo({ model }: Props) {
  return (
    <div className={styles.form}>
      <p>Choose a name and web URL for your new class blog.</p>
      <TextField
        fullWidth
        autoFocus
        label="Blog Name"
        placeholder="Blog Name"
        maxLength={200}
        value={model.name}
        onChange={action(({ target }) => (model.name = target.value))}
      />
      <SubdomainField
        label="Blog URL"
        check={model.check}
        value={model.subdomain}
        onChange={action((text) => (model.subdomain = text))}
      />
    </div>
  );
});

/**
 * The password switch ignores the value it is given: on or off, a click opens the password dialog,
 * and the model sets the switch by whether a password is held afterwards. The two rows below it
 * appear along with the switch, which is already on while that dialog is open.
 */
const BlogSettings = observer(function BlogSettings({ model }: Props) {
  return (
    <>
      <WhoIsShown />
      <SwitchRow
        label="Enable comments on class blog"
        hint="All blog comments require approval"
        checked={model.enableComments}
        onChange={action((isOn) => (model.enableComments = isOn))}
      />
      <SwitchRow
        label="Password protect class blog"
        hint="People will need this password to view your blog"
        checked={model.passwordEnabled}
        onChange={() => void model.changePassword()}
      />
      {model.passwordEnabled && (
        <>
          <LinkRow label="View Password" onClick={model.showPassword} />
          <LinkRow label="Change Password" onClick={() => void model.changePassword()} />
        </>
      )}
    </>
  );
});

/**
 * The address is set in the model before this page opens, so the link has its target on first
 * sight.
 */
const Complete = observer(function Complete({ model }: Props) {
  return (
    <Pictured picture={IMAGE_PATHS.EMPTY_STATES.blog} heading="Congratulations -- your blog is set up!">
      <p>Visit your blog on the internet:</p>
      <a {...inNewTab(model.url)}>{model.url}</a>
    </Pictured>
  );
});

/**
 * Serves two pages. On the settings page a click creates the blog, though the label is still
 * "Next"; the other colour marks that step. The model chooses what to do by its current page.
 */
const NextButton = observer(function NextButton({ model }: Props) {
  const isLast = model.page === "blogSettings";
  return (
    <Button
      variant="contained"
      color={isLast ? "secondary" : "primary"}
      disabled={!model.canGoOn}
      onClick={model.goOn}
    >
      Next
    </Button>
  );
});

/**
 * The Record type demands an entry for each page name, so a page added to NewBlogPage won't
 * compile until it is described here.
 */
const PAGES: Record<NewBlogPage, DialogPage<NewBlog>> = {
  aboutBlog: { title: "Create Class Blog", Body: AboutBlog },
  blogInfo: {
    title: "Create Blog",
    Body: BlogInfo,
    EndButton: NextButton,
    // Going back keeps what was typed; it is the button on the first page that clears it through
    // begin.
    back: (model) => model.returnTo("aboutBlog"),
  },
  blogSettings: {
    title: "Blog Settings",
    Body: BlogSettings,
    EndButton: NextButton,
    // Name and address are still in the model, so the teacher can correct them and return with the
    // chosen settings unchanged.
    back: (model) => model.returnTo("blogInfo"),
  },
  complete: {
    title: "Blog Created",
    Body: Complete,
    // By now the blog exists, so there is no way back to its input; the button closes the dialog
    // with the new blog's id.
    EndButton: ({ model }) => <CheckButton aria-label="Done" onClick={model.finish} />,
    back: "none",
  },
};

/**
 * The opener supplies the dialog and the class's id, and the model made from them is what all the
 * pages share.
 */
export default pagedDialog(
  PAGES,
  ({ dialog, classId }: { dialog: OpenDialog<string>; classId: string }) => new NewBlog(dialog, classId),
);
