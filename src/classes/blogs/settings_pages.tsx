/*
 * Draws the blog's rows in the class settings and the pages behind them: switches, appearance,
 * header image, connected blogs and the steps for connecting one. The components keep no state of
 * their own; they read and call the two blog models that hang on the settings model. A table at
 * the end gives each page its title, body, buttons and way back. The way back matters for more
 * than navigation: leaving the appearance page is what saves its text fields.
 */
import { action } from "mobx";
import { observer } from "mobx-react-lite";
import { AddButton } from "../../console/elements/add_button";
import { ActionRow, LinkRow, SettingsSection, SwitchRow } from "../../console/elements/settings_rows";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { type DialogPage, Pictured, WaitingPage } from "../../console/paged_dialog/paged_dialog";
import { subdomainIn } from "../../core/shared/blog_address";
import { inNewTab } from "../../core/utils/open_url";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { TextField } from "../../design/core/text_field";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { PhotoChoice } from "../pictures/photo_choice";
import type { SettingsModel } from "../settings/settings_model";
import type { BlogPage } from "../settings/page_names";
import { PageRow } from "../../console/paged_dialog/page_row";
import { SettingSwitch } from "../settings/switches";
import styles from "./blogs.module.css";
import { SubdomainField } from "./subdomain_field";
import { WhoIsShown } from "./who_is_shown";

type Props = { model: SettingsModel };

/** The blog's part of the list of all settings. */
export const BlogRows = observer(function BlogRows({ model }: Props) {
  // The rows below the first switch exist only while the class's blog is enabled. Settings and
  // appearance load the blog before their page shows, whereas the connected blogs open their page
  // at once and load within it.
  const { blog, connectedBlogs, info, isBusy } = model;
  return (
    <SettingsSection title="CLASS BLOG">
      <SettingSwitch model={model} name="blog_enabled" />
      {info.blog_enabled && (
        <>
          <SettingSwitch model={model} name="can_student_blog" />
          <PageRow
            model={model}
            label="Blog settings"
            page="blog_settings"
            onClick={() => void blog.open("blog_settings")}
          />
          <PageRow
            model={model}
            label="Blog appearance"
            page="blog_appearance"
            onClick={() => void blog.open("blog_appearance")}
          />
          <LinkRow label="View blog" disabled={isBusy} onClick={() => void blog.view()} />
          <PageRow
            model={model}
            label="Connected blogs"
            page="connected_blogs"
            onClick={connectedBlogs.openList}
          />
        </>
      )}
    </SettingsSection>
  );
});

const Switches = observer(function Switches({ model }: Props) {
  // The methods are taken off the model and called by themselves. This works because they are
  // arrow functions held in fields; as ordinary methods they would lose their object.
  const { blog, change, changePassword, showPassword } = model.blog;
  return (
    <>
      <WhoIsShown />
      <SwitchRow
        label="Show folders on class blog"
        checked={blog?.show_folders}
        onChange={(isOn) => void change("show_folders", isOn)}
      />
      <SwitchRow
        label="Enable comments on class blog"
        hint="All blog comments require approval"
        checked={blog?.comments_enabled}
        onChange={(isOn) => void change("comments_enabled", isOn)}
      />
      <SwitchRow
        label="Password protect class blog"
        hint="People will need this password to view your blog"
        checked={blog?.password_enabled}
        onChange={(isOn) => void change("password_enabled", isOn)}
      />
      {blog?.password_enabled && (
        <>
          <LinkRow label="View Password" onClick={showPassword} />
          <LinkRow label="Change Password" onClick={() => void changePassword()} />
        </>
      )}
    </>
  );
});

/**
 * Typing changes the edited copy and sends nothing. There is no save button on this page, as its
 * way back does the saving. The address field gets both the edited subdomain and the stored one,
 * so it can tell the blog's present address from a new one.
 */
const Appearance = observer(function Appearance({ model }: Props) {
  const { blog, check, choosePicture, appearance } = model.blog;
  const { edited, change } = appearance;
  return (
    <div className={styles.form}>
      <TextField
        fullWidth
        autoFocus
        label="Blog Name"
        maxLength={200}
        value={edited.name}
        onChange={({ target }) => change({ name: target.value })}
      />
      <SubdomainField
        label="Blog Url"
        check={check}
        value={edited.subdomain}
        saved={blog?.subdomain}
        onChange={(subdomain) => change({ subdomain })}
      />
      <TextField
        fullWidth
        multiline
        rows={3}
        maxRows={8}
        label="Blog Description"
        maxLength={1000}
        value={edited.description}
        onChange={({ target }) => change({ description: target.value })}
      />
      <div className={styles.picture}>
        <strong>Blog Header Image</strong>
        {edited.picture ? (
          <ButtonBase aria-label="Change Header Image" onClick={choosePicture}>
            <img src={edited.picture} alt="" />
          </ButtonBase>
        ) : (
          <Button variant="outlined" color="primary" onClick={choosePicture}>
            Add Header Image
          </Button>
        )}
      </div>
    </div>
  );
});

/**
 * The hint and the removal are offered until a photo has a source; after that the photo itself
 * takes the page. Removal also needs a picture to remove. A photo that fails leads back to the
 * appearance page with the edits made there intact.
 */
const HeaderImage = observer(function HeaderImage({ model }: Props) {
  const { photo, removePicture, appearance } = model.blog;
  return (
    <div className={styles.form}>
      {!photo.source && (
        <>
          <p>1000px by 200px images work well.</p>
          {appearance.edited.picture && (
            <Button variant="outlined" color="error" onClick={() => void removePicture()}>
              Remove Image
            </Button>
          )}
        </>
      )}
      <PhotoChoice photo={photo} onFailure={() => model.returnTo("blog_appearance")} />
    </div>
  );
});

/**
 * Draws nothing until openList has made a list. From then on the list itself knows whether it is
 * loading or empty, and Show picks what to draw. A removed blog leaves the list without another
 * fetch, and the buttons are disabled while the model is busy.
 */
const ConnectedBlogList = observer(function ConnectedBlogList({ model }: Props) {
  const { list, remove } = model.connectedBlogs;
  return (
    list && (
      <Show
        loaded={list}
        empty={
          <p>
            Connect to other classes through Kivora Connected Blogs. Add a Kivora Blog below to create a list
            of approved blogs that your students can access from inside Kivora.
          </p>
        }
      >
        {(blogs) => (
          <ul>
            {blogs.map((blog) => (
              <ActionRow
                key={blog.id}
                actions={
                  <Button
                    color="error"
                    disabled={model.isBusy}
                    aria-label={`Remove ${blog.name}`}
                    onClick={() => void remove(blog)}
                  >
                    Remove
                  </Button>
                }
              >
                {blog.name}
              </ActionRow>
            ))}
          </ul>
        )}
      </Show>
    )
  );
});

/**
 * Takes the model first and gives back the key handler, so the search and password pages can share
 * it. It needn't know which page it serves: find looks at the current page and sends the password
 * only from the password page.
 */
const findWithEnter =
  (model: SettingsModel) =>
  ({ key }: { key: string }) =>
    key === "Enter" && void model.connectedBlogs.find();

/**
 * The line below the field previews the address with what subdomainIn makes of the input. The
 * model keeps the text exactly as typed, so the cursor and the teacher's spelling aren't
 * disturbed.
 */
const BlogSearch = observer(function BlogSearch({ model }: Props) {
  const { connectedBlogs } = model;
  return (
    <TextField
      fullWidth
      autoFocus
      label="Enter Blog URL"
      autoCapitalize="none"
      spellCheck={false}
      helperText={
        <span
          className={styles.address}
        >{`${window.location.origin}/blog/${subdomainIn(connectedBlogs.subdomain)}`}</span>
      }
      value={connectedBlogs.subdomain}
      onChange={action(({ target }) => (connectedBlogs.subdomain = target.value))}
      onKeyDown={findWithEnter(model)}
    />
  );
});

/**
 * What is typed here is used twice: find sends it to look up the blog, and connect sends it again
 * with the blog's id. It therefore has to stay in the model after this page is left for the found
 * blog.
 */
const BlogPassword = observer(function BlogPassword({ model }: Props) {
  const { connectedBlogs } = model;
  return (
    <div className={styles.form}>
      <p>This blog requires a password to connect to it.</p>
      <TextField
        fullWidth
        autoFocus
        aria-label="Password"
        placeholder="Password"
        autoComplete="off"
        value={connectedBlogs.password}
        onChange={action(({ target }) => (connectedBlogs.password = target.value))}
        onKeyDown={findWithEnter(model)}
      />
      <p className={styles.note}>
        If you don't have the password, please request it from the teacher who manages the blog.
      </p>
    </div>
  );
});

/**
 * Lets the teacher check the blog before anything is changed; the class is connected by the button
 * and not by the search. The found blog may be undefined as far as its type goes, hence the
 * careful reads, but connect relies on it being there.
 */
const FoundBlog = observer(function FoundBlog({ model }: Props) {
  const { connect, found } = model.connectedBlogs;
  return (
    <div className={styles.form}>
      <p>Your students will be able to view this blog after you connect.</p>
      <strong>Is this the blog you want to connect to?</strong>
      <p>Blog name: {found?.name}</p>
      {found?.description && <p>Description: {found.description}</p>}
      <a {...inNewTab(found?.url)}>Preview Blog</a>
      <Button variant="contained" color="secondary" disabled={model.isBusy} onClick={() => void connect()}>
        Connect to Blog
      </Button>
    </div>
  );
});

/**
 * The name comes from the blog that was found, which connect leaves in place after its request.
 * Clearing it there would leave this heading without a name.
 */
const Connected = observer(function Connected({ model }: Props) {
  const name = model.connectedBlogs.found?.name;
  return (
    <Pictured picture={IMAGE_PATHS.EMPTY_STATES.blog} heading={`Your class is now connected to ${name}`}>
      <p>To access the blog:</p>
      <ol className={styles.points}>
        <li>Select the globe in the upper right corner.</li>
        <li>Select "Connected Blogs" in the upper right.</li>
        <li>Select "{name}" from the list.</li>
      </ol>
    </Pictured>
  );
});

/**
 * Used on the search page and on the password page alike, and does the same as the Enter key in
 * their fields.
 */
const FindButton = observer(function FindButton({ model }: Props) {
  return <CheckButton disabled={model.isBusy} onClick={() => void model.connectedBlogs.find()} />;
});

/**
 * Appears once the photo has a source and can be pressed as soon as the photo has its data. Until
 * then there is nothing to take over, and without a source the page still shows the choice.
 */
const TakePictureButton = observer(function TakePictureButton({ model }: Props) {
  const { photo, takePicture } = model.blog;
  return photo.source && <CheckButton disabled={!photo.data} onClick={() => void takePicture()} />;
});

/** Opened from a scanned code, the settings show that one blog. */
const isScanned = ({ startPage }: SettingsModel) =>
  startPage === "connect_to_blog_info" || startPage === "connect_to_blog_password";

/**
 * For pages with nothing left to save: the switches have been sent one by one, and the lists hold
 * no edits.
 */
const back = (model: SettingsModel) => model.backToList();

/**
 * An entry is required for each BlogPage, so a new page name won't compile without one. The five
 * pages around connecting share the same isFirst rule: if the settings began at a scanned blog, it
 * holds for each of them, and none of them then counts as lying behind the list of all settings.
 */
export const BLOG_PAGES: Record<BlogPage, DialogPage<SettingsModel>> = {
  loading_blog: {
    // Settings that start at the appearance page carry its title while the blog loads, so the
    // heading doesn't change when the page arrives.
    title: ({ startPage }) => (startPage === "blog_appearance" ? "Blog Appearance" : "Class Settings"),
    Body: WaitingPage,
    back,
  },
  blog_settings: { title: "Blog Settings", Body: Switches, back },
  blog_appearance: {
    title: "Blog Appearance",
    Body: Appearance,
    // Leaving is the moment of saving. The function is handed over by itself and called later
    // without its model, so it has to stay bound; it runs once there is nothing to save, the save
    // has worked, or the edits are dropped.
    back: (model) => void model.blog.saveAndLeave(model.backToList),
    // True just for settings opened straight at this page, not for those that came here through
    // the list.
    isFirst: ({ startPage }) => startPage === "blog_appearance",
  },
  blog_image: {
    title: "Blog Appearance",
    Body: HeaderImage,
    EndButton: TakePictureButton,
    // Takes one step at a time: with a photo chosen, the first press clears it and stays here, and
    // the next one returns to the appearance page.
    back: (model) => model.blog.leavePicture(),
  },
  connected_blogs: {
    title: "Connected Blogs",
    Body: ConnectedBlogList,
    // Starts a search with empty fields, whatever an earlier one left.
    Footer: ({ model }) => <AddButton onClick={model.connectedBlogs.openSearch}>+ Connect to Blog</AddButton>,
    back,
    isFirst: isScanned,
  },
  connect_to_blog: {
    title: "Connect to Blog",
    Body: BlogSearch,
    EndButton: FindButton,
    // Plain return to the list as it was, without loading it again.
    back: (model) => model.returnTo("connected_blogs"),
    isFirst: isScanned,
  },
  connect_to_blog_password: {
    title: "Connect to Blog",
    Body: BlogPassword,
    EndButton: FindButton,
    // Goes through openSearch instead of a plain return, so the subdomain and password of the
    // abandoned attempt are cleared.
    back: (model) => model.connectedBlogs.openSearch(),
    isFirst: isScanned,
  },
  connect_to_blog_info: {
    title: "Connect to Blog",
    Body: FoundBlog,
    // Leads to the search even if the password page came in between, since a new search has to ask
    // for everything afresh.
    back: (model) => model.connectedBlogs.openSearch(),
    isFirst: isScanned,
  },
  connect_to_blog_success: {
    title: "Connect to Blog",
    Body: Connected,
    // Loads the list anew, which brings in the blog just connected; connect itself doesn't add it.
    // There is no way back, as the connection has already been made.
    EndButton: ({ model }) => <CheckButton aria-label="Done" onClick={model.connectedBlogs.openList} />,
    back: "none",
    isFirst: isScanned,
  },
};
