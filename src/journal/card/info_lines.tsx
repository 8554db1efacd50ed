/*
 * Builds the lines of facts that go with a post: viewers, blog and privacy chips, ratings or
 * skills, folders and likes. InfoLines decides from the card which of them appear, and the smaller
 * components format them. New ratings go to rateSkill, which changes the assessment itself, while
 * folder names become links into a filtered view only for instructors. The flag place.notClickable
 * works in two spots: it switches off both the cutting of names and those links.
 */
import { observer } from "mobx-react-lite";
import { FEED_TYPES } from "../../console/constants/states";
import { RatingContainer } from "../../console/elements/rating_container";
import { getJournalPath } from "../../console/navigation/journal_path";
import { router } from "../../console/router/console_router";
import type { SkillAssessment } from "../../core/records/item";
import { ButtonBase } from "../../design/core/button_base";
import { Chip } from "../../design/core/chip";
import { joinClasses } from "../../design/core/join_classes";
import { tell } from "../../design/dialogs/ask";
import { Blog } from "../../design/icons/blog";
import { PrivateNote } from "../../design/icons/private_note";
import { Progress } from "../../design/icons/progress";
import { Show } from "../../design/icons/show";
import { t } from "../../strings";
import { openSeenBy } from "../dialogs";
import { goToSchoolFilter } from "../feeds/work_path";
import { Folders, Line, LikedBy, Names, Place, PostLines, type PlacePress } from "../post/post_lines";
import lines from "../post/post_lines.module.css";
import { isPublished } from "../records/is_published";
import { isWaiting } from "../records/posts";
import type { FeedCard } from "./feed_card";
import styles from "./info_lines.module.css";
import { rateSkill } from "./rate_skill";

/** Who has seen and liked it, and where it belongs. */
export const InfoLines = observer(function InfoLines({ card }: { card: FeedCard }) {
  const { item, place } = card;
  // Goes to the viewers and the likes alike, so both lists of names are treated the same way.
  const isCut = !place.notClickable;
  const seenBy = item.seen_by?.objects ?? [];
  // On the blog itself the chip would tell nothing new, so it is kept for cards shown elsewhere.
  const isOnBlog = !card.isOnBlog && isPublished(item);
  // Waiting for approval of the post or of its place on the blog is enough to call it pending; the
  // chip is done only when neither holds.
  const isPending = isWaiting(item) || item.waits_for_blog;
  return (
    <PostLines>
      {seenBy.length > 0 && (
        <ButtonBase
          className={joinClasses(lines.line, styles.seen)}
          onClick={() => openSeenBy({ people: seenBy })}
        >
          <Show size={20} />
          <Names before="Seen by: " people={seenBy} isCut={isCut} />
        </ButtonBase>
      )}
      {(isOnBlog || item.is_teacher_private) && (
        <div className={lines.chips}>
          {isOnBlog && (
            <Chip
              tone={isPending ? "waiting" : "done"}
              icon={<Blog size={16} />}
              label={isPending ? "Publish to Blog - Pending Approval" : "Published to Blog"}
            />
          )}
          {item.is_teacher_private && (
            <Chip
              testId=":private-teacher-item-chip"
              icon={<PrivateNote size={16} />}
              label="Private (Teachers Only)"
              onClick={explainPrivate}
            />
          )}
        </div>
      )}
      {card.showsRatings && <Ratings card={card} />}
      <PostFolders card={card} />
      {place.feedType === "skills" && <Skills assessments={item.assessments ?? []} />}
      <LikedBy item={item} isCut={isCut} />
    </PostLines>
  );
});

function explainPrivate(): void {
  void tell({
    message: "This item is only visible to teachers. Students and connected parents will not see this item.",
  });
}

/** Stars for the skills of a post that waits: one rates while one approves. */
const Ratings = observer(function Ratings({ card }: { card: FeedCard }) {
  // A class without a scale counts as 0, and that number goes to both the stars and rateSkill.
  const { skills_rating_scale: scale = 0, skills_color_scheme_colors: colors } = card.classInfo;
  return (card.item.assessments ?? []).map((assessment) => {
    const { skill_id, name, score } = assessment;
    // The assessment itself is passed, not a copy: rateSkill writes the new score into it and puts
    // the old one back when saving fails. Clearing is a rating of 0, which also hides the clear
    // button, as that needs a score above 0.
    const rate = (newScore: number) => void rateSkill(card.item, assessment, newScore, scale);
    return (
      <div key={skill_id} className={lines.line}>
        <RatingContainer
          rating={score}
          ratingScale={scale}
          ratingColors={colors}
          updateRatingFn={({ newRating }) => rate(newRating)}
        />
        {name}
        {score > 0 && (
          <ButtonBase aria-label="Clear Rating" className={styles.clear} onClick={() => rate(0)}>
            clear
          </ButtonBase>
        )}
      </div>
    );
  });
});

const PostFolders = observer(function PostFolders({ card }: { card: FeedCard }) {
  const { item, place, showsClass } = card;
  // Before there is a current route this gives no orgId, and folders are then treated as those of
  // a class journal.
  const { orgId } = router.current?.params ?? {};
  // One condition for folders and class name alike; without it both are shown with nothing to
  // press.
  const canFilter = !place.notClickable && card.isInstructor && !card.isOnBlog;
  // In a school's view a folder is a click that narrows that view; elsewhere it is a real link
  // into the class journal. The class name has only the first way and needs an orgId.
  const pressOf = (folderId: string): PlacePress => {
    if (orgId) return { onClick: () => goToSchoolFilter({ folderId }) };
    // The order of the keys matters. A place's filter may replace the class and feed type set
    // before it, but folderId comes last, so the pressed folder wins over one already filtered by.
    const path = getJournalPath({
      classId: item.class_id ?? "",
      feedType: place.feedType ?? FEED_TYPES.approved,
      ...place.filter,
      folderId,
    });
    return { href: `#${path}` };
  };
  return (
    <Folders item={item} pressOf={canFilter ? pressOf : undefined}>
      {showsClass && (
        <Place onClick={canFilter && orgId ? () => goToSchoolFilter({ classId: item.class_id }) : undefined}>
          {item.class_name}
        </Place>
      )}
    </Folders>
  );
});

/**
 * Read-only, unlike Ratings. A score of 3 shows as 3★ and a dash before the name in the skill's
 * color; a score of 0 leaves the name alone. With no skills the titled line is left out
 * altogether.
 */
function Skills({ assessments }: { assessments: readonly SkillAssessment[] }) {
  if (!assessments.length) return null;
  return (
    <Line icon={Progress} title={t("journalFeed:taggedSkills")}>
      <span className={styles.skills}>
        {assessments.map(({ skill_id, name, score, color }) => (
          <span key={skill_id}>
            {score > 0 && (
              <>
                <b style={{ color }}>{score}★</b> -{" "}
              </>
            )}
            {name}
          </span>
        ))}
      </span>
    </Line>
  );
}
