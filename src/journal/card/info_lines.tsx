import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { FEED_TYPES } from "../../console/constants/states";
import { RatingContainer } from "../../console/elements/rating_container";
import { getJournalPath } from "../../console/navigation/journal_path";
import { router } from "../../console/router/console_router";
import type { SkillAssessment } from "../../core/records/item";
import { ButtonBase } from "../../design/core/button_base";
import { Chip } from "../../design/core/chip";
import { joinClasses } from "../../design/core/palette";
import { tell } from "../../design/dialogs/ask";
import { Blog } from "../../design/icons/blog";
import type { Icon } from "../../design/icons/create_icon";
import { FolderSolid } from "../../design/icons/folder_solid";
import { Liked } from "../../design/icons/liked";
import { PrivateNote } from "../../design/icons/private_note";
import { Progress } from "../../design/icons/progress";
import { Show } from "../../design/icons/show";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { t } from "../../strings";
import { openSeenBy } from "../dialogs";
import { isWaiting } from "../records/posts";
import type { FeedCard } from "./feed_card";
import styles from "./info_lines.module.css";
import { rateSkill } from "./rate_skill";
import { goToSchoolFilter } from "./school_filters";

/** Who has seen and liked it, and where it belongs. */
export const InfoLines = observer(function InfoLines({ card }: { card: FeedCard }) {
  const { item, place } = card;
  const isCut = !place.notClickable;
  const seenBy = item.seen_by?.objects ?? [];
  const likedBy = item.liked_by?.objects ?? [];
  const isOnBlog = item.published_to_blog && !card.isOnBlog;
  return (
    <div className={styles.lines}>
      {seenBy.length > 0 && (
        <ButtonBase
          className={joinClasses(styles.line, styles.seen)}
          onClick={() => openSeenBy({ people: seenBy })}
        >
          <Show size={20} />
          <Names isCut={isCut}>Seen by: {namesOf(seenBy)}</Names>
        </ButtonBase>
      )}
      {(isOnBlog || item.is_teacher_private) && (
        <div className={styles.chips}>
          {isOnBlog && (
            <Chip
              tone={isWaiting(item) ? "waiting" : "done"}
              icon={<Blog size={16} />}
              label={isWaiting(item) ? "Publish to Blog - Pending Approval" : "Published to Blog"}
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
      <Folders card={card} />
      {place.feedType === "skills" && <Skills assessments={item.assessments ?? []} />}
      {likedBy.length > 0 && (
        <Line icon={Liked} title={t("journalFeed:likedBy")} className={styles.liked}>
          <Names isCut={isCut}>{namesOf(likedBy)}</Names>
        </Line>
      )}
    </div>
  );
});

const namesOf = (people: readonly { display_name?: string }[]) =>
  people.map(({ display_name }) => display_name).join(", ");

function Names({ isCut, children }: { isCut: boolean; children: ReactNode }) {
  return <span className={isCut ? styles.cut : undefined}>{children}</span>;
}

interface LineProps {
  icon: Icon;
  title: string;
  className?: string;
  children: ReactNode;
}

function Line({ icon: LineIcon, title, className, children }: LineProps) {
  return (
    <div className={joinClasses(styles.line, className)}>
      <LineIcon size={20} title={title} />
      {children}
    </div>
  );
}

function explainPrivate(): void {
  void tell({
    message: "This item is only visible to teachers. Students and connected parents will not see this item.",
  });
}

/** Stars for the skills of a post that waits: one rates while one approves. */
const Ratings = observer(function Ratings({ card }: { card: FeedCard }) {
  const { skills_rating_scale: scale = 0, skills_color_scheme_colors: colors } = card.classInfo;
  return (card.item.assessments ?? []).map((assessment) => {
    const { skill_id, name, score } = assessment;
    const rate = (newScore: number) => void rateSkill(card.item, assessment, newScore);
    return (
      <div key={skill_id} className={styles.line}>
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

const Folders = observer(function Folders({ card }: { card: FeedCard }) {
  const { item, place, showsClass } = card;
  const folders = item.tags?.objects ?? [];
  if (!folders.length && !showsClass) return null;
  const { orgId } = router.current?.params ?? {};
  const canFilter = !place.notClickable && card.isInstructor && !card.isOnBlog;
  return (
    <div className={styles.chips}>
      <ScreenreaderHeader text={t("journalFeed:taggedFolders")} variant="h3" />
      {showsClass && (
        <Place onClick={canFilter && orgId ? () => goToSchoolFilter({ classId: item.class_id }) : undefined}>
          {item.class_name}
        </Place>
      )}
      {folders.map(({ tag_id: folderId, tag_name, tag_color }) => (
        <Place
          key={folderId}
          icon={<FolderSolid size={20} color={tag_color} />}
          onClick={canFilter && orgId ? () => goToSchoolFilter({ folderId }) : undefined}
          href={
            canFilter && !orgId
              ? `#${getJournalPath({
                  classId: item.class_id ?? "",
                  feedType: place.feedType ?? FEED_TYPES.approved,
                  folderId,
                  studentOrGroupId: place.currentStudentId,
                })}`
              : undefined
          }
        >
          {tag_name}
        </Place>
      ))}
    </div>
  );
});

interface PlaceProps {
  icon?: ReactNode;
  href?: string;
  onClick?: () => void;
  children: ReactNode;
}

/** A class or folder, which narrows the feed where that is possible. */
function Place({ icon, children, ...press }: PlaceProps) {
  const content = (
    <>
      {icon}
      <span className={styles.cut}>{children}</span>
    </>
  );
  return press.href || press.onClick ? (
    <ButtonBase {...press} className={styles.place}>
      {content}
    </ButtonBase>
  ) : (
    <span className={styles.place}>{content}</span>
  );
}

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
