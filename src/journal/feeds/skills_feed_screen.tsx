/*
 * Shows the filters in force above the posts that match them, with buttons to go back and to
 * print. All data comes from the controller, and the buttons call its methods directly; the posts
 * are left to FeedPosts, which gets the list and its actions. The screen keeps no state of its
 * own.
 */
import { observer } from "mobx-react-lite";
import { defineScreen } from "../../console/screen";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { FolderSolid } from "../../design/icons/folder_solid";
import { Progress } from "../../design/icons/progress";
import { EmptyState } from "../../console/elements/empty_state";
import { FeedPosts } from "./feed_posts";
import screenStyles from "./feed_screen.module.css";
import { SkillsFeedController } from "./skills_feed_controller";
import styles from "./skills_feed_screen.module.css";

/**
 * The observer wrapper redraws the notice when the skill arrives with a reply. The frame's titles
 * are fixed, so they don't wait for any data.
 */
export default defineScreen(
  SkillsFeedController,
  observer(function SkillsFeedScreen({ controller }) {
    // Student and skill may both be absent at first. Without a student that part of the notice is
    // left out, while the skill's part keeps its icon and stays without text until the record is
    // there. Of its two names, display_name is used only if name is null or undefined.
    const { actions, list, skill, student, folders } = controller;
    return (
      <div id="skills-feed" className={screenStyles.column}>
        <div className={styles.notice}>
          <span className={styles.filter}>
            Filtering by:
            {student && (
              <span className={styles.part}>
                <Avatar src={student.profile_photo_url} size={28} imageOnly />
                {student.display_name}
              </span>
            )}
            <span className={styles.part}>
              <Progress size={20} />
              {skill?.name ?? skill?.display_name}
            </span>
            {folders.map(({ tag_id, tag_name, tag_color }) => (
              <span key={tag_id} className={styles.part}>
                <FolderSolid size={20} color={tag_color} />
                <bdi>{tag_name}</bdi>
              </span>
            ))}
          </span>
          <Button color="primary" onClick={controller.backToGrid}>
            Back to Skills View
          </Button>
          <Button color="primary" onClick={controller.didClickExportButton}>
            Print PDF
          </Button>
        </div>
        <FeedPosts
          {...{ list, actions }}
          feedType="skills"
          empty={
            <EmptyState>
              <p>You have not tagged any items for this student with this skill.</p>
            </EmptyState>
          }
        />
      </div>
    );
  }),
  { frame: { spokenTitle: "Skills View", windowTitle: "Skills View" } },
);
