/*
 * Chooses the message that takes the place of posts on an empty blog. One function goes through
 * the cases from the top and returns at the first that fits, so each later case relies on the
 * earlier tests having failed: a changed password comes first, then a blog that is off, one that
 * has yet to be made, a visitor's view, a filter, and last the plain empty blog. The component
 * sets the chosen message beneath the picture.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { inviteFamilies } from "../../../classes";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { Button } from "../../../design/core/button";
import { Link } from "../../../design/core/link";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import { EmptyState } from "../../../console/elements/empty_state";
import type { BlogController } from "./blog_controller";

const PUBLISH = "Tap the globe icon to publish to the blog.";

/** Why there are no posts, and what teachers can do about it. */
export const NothingOnBlog = observer(function NothingOnBlog({ controller }: { controller: BlogController }) {
  return <EmptyState picture={IMAGE_PATHS.EMPTY_STATES.blog}>{explain(controller)}</EmptyState>;
});

/**
 * Called as a plain function while the observer above renders, so what it reads from the
 * controller is tracked there and a change draws the message again.
 */
function explain(controller: BlogController): ReactNode {
  const { classInfo, filter, folder, isOwn, isStudent, student } = controller;
  if (controller.hasPasswordChanged) return <p>The blog's password has changed.</p>;
  // With the blog off, a teacher whose class has no blog_id yet passes this test and is offered
  // the invitation below. A student stops here whether or not there is an id.
  if (!classInfo.blog_enabled && (classInfo.blog_id || isStudent)) {
    return (
      <p>
        {isStudent
          ? "Your class blog has not been enabled."
          : "Your blog has not been enabled. Enable class blog in the Class Settings Menu."}
      </p>
    );
  }
  if (!classInfo.blog_id && isOwn) return <BlogInvitation controller={controller} />;
  if (!isOwn) return <p>Nothing has been posted to the blog yet.</p>;
  // One of the three sentences comes out: the first for a student alone, the second for a folder
  // alone, the third for both.
  if (filter.studentId || filter.folderId) {
    // The filter holds ids. Where no record is found for one, the sentence still reads whole, as
    // in "There are no posts on this student's blog yet."
    const [child, place] = [student?.name ?? "this student", folder?.name ?? "this folder"];
    return (
      <p>
        {!filter.folderId && `There are no posts on ${child}'s blog yet.`}
        {!filter.studentId && `There are no blog posts in ${place} yet.`}
        {filter.studentId && filter.folderId && `There are no blog posts by ${child} in ${place} yet.`}{" "}
        {!isStudent && PUBLISH}
      </p>
    );
  }
  if (isStudent) return <p>There are no blog posts in this class yet.</p>;
  return (
    <>
      <p>Tap the globe icon beneath any post in the Journal to publish it to your blog.</p>
      <p>All posts published to the blog by students require teacher approval first.</p>
      <a href={HELP_CENTER_URLS.setupBlog} target="_blank" rel="noopener noreferrer">
        Show Me How
      </a>
    </>
  );
}

function BlogInvitation({ controller }: { controller: BlogController }) {
  return (
    <>
      <p>
        Use Blogs to create a public website on the Internet to showcase student work. After students add work
        to Kivora journals, you can publish a selection of their posts to a class blog to share with classes
        around the world.
      </p>
      <Button variant="contained" onClick={() => void controller.createBlog()}>
        Learn More
      </Button>
      <p>
        Want to share privately with families?{" "}
        <Link onClick={() => void inviteFamilies(controller.classId)}>Invite Families</Link>
      </p>
    </>
  );
}
